#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/base/Callback.h"
#include "engine/base/Value.h"
#include "engine/tasks/Task.h"

namespace dawn {

namespace detail {
struct Load;
}

// A load, a download or a question about one, running or finished. Copies are the same one.
//
//     LoadHandle load = Assets::Get().Load<Sprite>("Anna");
//     co_await load.Done();        // at once when it is finished already; raises what went wrong
//     Sprite* sprite = load.Result<Sprite>();
//     load.Release();              // whoever started it gives it back, also when it failed or still runs
class LoadHandle {
public:
    LoadHandle() = default;
    explicit LoadHandle(std::shared_ptr<detail::Load> load) : load(std::move(load)) {}

    // True until it is given back.
    bool IsValid() const;
    bool IsDone() const;
    bool HasSucceeded() const;
    // What went wrong; "" when nothing did.
    std::string Error() const;
    // None, or 0, until it has succeeded.
    template <class T>
    auto Result() const {
        return AnyResult().Get<T>();
    }
    Value AnyResult() const;
    int64_t BytesLoaded() const;
    int64_t BytesTotal() const;

    Task<> Done() const;
    // Finishes it inside the call. Raises when nothing but waiting would help.
    void FinishNow() const;

    // Adds a holder, who releases the load too. The last release ends it, also while it runs.
    void Hold() const;
    void Release() const;

private:
    std::shared_ptr<detail::Load> load;
};

// Held by whoever does the loading.
class LoadSource {
public:
    explicit LoadSource(std::string name);

    LoadHandle Handle() const { return LoadHandle(load); }
    bool IsWanted() const { return Handle().IsValid(); }
    void SetBytes(int64_t loaded, int64_t total) const;
    // Only the first end counts.
    void Succeed(Value result = {}) const;
    void Fail(const std::string& error) const;

private:
    friend class Loads;
    std::shared_ptr<detail::Load> load;
    std::shared_ptr<TaskSource<>> done;
};

// How loads come about. They finish inside the call that starts them, unless a script says otherwise:
//
//     Loads::Get().Script("Kitchen", {.frames = 3});
//     Loads::Get().Script("Anna", {.fails = true});
//     Loads::Get().ScriptOthers({.frames = 1});
class Loads {
public:
    static Loads& Get();  // of the running game

    struct Course {
        int frames = 0;  // until it ends
        bool fails = false;
        bool never = false;
    };

    // `work` does the loading and gives its result, or raises.
    LoadHandle Start(const std::string& name, Callback<Value()> work);

    void Script(const std::string& name, Course course) { scripted[name] = course; }
    void ScriptOthers(Course course) { others = course; }

private:
    std::map<std::string, Course> scripted;
    Course others;
    std::vector<LoadSource> endless;
    Lifetime life;
};

}  // namespace dawn
