#pragma once

#include <limits>

#include "engine/tasks/Task.h"

// How a stand-in for something outside the program answers: what, when, and how often.
//
//     Script<bool> signingIn{true};             // usually: yes, after a short wait
//
//     signingIn.Next(false);                    // a test wants the next answer to be no,
//     signingIn.Next(true, 20);                 // the one after it late,
//     signingIn.Next(true, Never);
//     signingIn.Next({{true, 0.1}, {true, 1}}); // or twice
namespace dawn {

// Moments of an answer, in seconds after the question. The game's time scale does not matter to the outside world.
constexpr double InsideTheCall = -1;
constexpr double ShortWait = 0.3;
constexpr double Never = std::numeric_limits<double>::infinity();
// What the game's start waits for has an answer by then.
constexpr double LongestWait = 10;

template <class T>
struct Timed {
    T value;
    double after = ShortWait;
};

void CallAfter(Lifetime& life, double after, Callback<void()> callback);

// A task that ends with that answer.
template <class T>
Task<T> AnswerWith(Timed<T> answer, const CancellationToken& cancel = {}) {
    TaskSource<T> source;
    source.FailWhenCancelled(cancel);
    CallAfter(Lifetime::Forever(), answer.after, [source, value = std::move(answer.value)] { source.Complete(value); });
    return source.Task();
}

template <class T>
class Script {
public:
    using Answers = std::vector<Timed<T>>;

    explicit Script(T usual, double after = ShortWait) : usual{{std::move(usual), after}} {}
    explicit Script(Answers usual) : usual(std::move(usual)) {}

    void Next(T value, double after = ShortWait) { Next(Answers{{std::move(value), after}}); }
    void Next(Answers answers) { next.push_back(std::move(answers)); }
    // The answer from now on, where Next hasn't said another one.
    void Always(T value, double after = ShortWait) { usual = {{std::move(value), after}}; }

    // The answers to one question, for a service that delivers them itself.
    Answers Take() {
        if (next.empty()) return usual;
        Answers answers = std::move(next.front());
        next.erase(next.begin());
        return answers;
    }
    // Calls back with each answer.
    void Ask(Lifetime& life, Callback<void(const T&)> answered) {
        for (const Timed<T>& answer : Take()) {
            CallAfter(life, answer.after, [answered, value = answer.value] { answered(value); });
        }
    }
    // Gives the first answer.
    Task<T> Ask() { return AnswerWith(Take().front()); }
    // Asks for what the game's start waits for: an answer that comes late is replaced by `otherwise`.
    Task<T> AskInTime(T otherwise) { return InTime(Ask(), std::move(otherwise)); }

private:
    static Task<T> InTime(Task<T> answer, T otherwise) {
        std::optional<T> given = co_await WithinSeconds(answer, LongestWait);
        co_return given ? std::move(*given) : std::move(otherwise);
    }

    Answers usual;
    std::vector<Answers> next;
};

}  // namespace dawn
