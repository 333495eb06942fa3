/*
 * A handle and its source share one Load: the source ends its task once, handles read the outcome,
 * and the last release cancels what still runs. Start picks a course by name, then either parks
 * the load in endless or stores its work for FinishNow, which runs inside the call or on a later
 * frame and ends in Succeed or Fail.
 */
#include "engine/content/Loads.h"

#include <utility>

#include "engine/frame/Frame.h"

namespace dawn {

namespace detail {
struct Load {
    std::string name;
    int holders = 1;
    Value result;
    std::string error;
    int64_t bytesLoaded = 0, bytesTotal = 0;
    Callback<Value()> work;  // none when there is nothing to do but wait
    Task<> done;
    // Only whoever loads keeps those that wait: they hold this load themselves.
    std::weak_ptr<TaskSource<>> source;

    void Succeed(Value value) {
        auto ending = source.lock();
        if (!ending || ending->IsDone()) return;
        // Stored before the task completes, because from then on HasSucceeded is true and
        // AnyResult hands the result out.
        result = std::move(value);
        ending->Complete();
    }
    template <class E>
    void Fail(E problem) {
        auto ending = source.lock();
        if (!ending || ending->IsDone()) return;
        error = problem.Message();
        ending->Fail(std::move(problem));
    }
};
}  // namespace detail

bool LoadHandle::IsValid() const { return load && load->holders > 0; }
bool LoadHandle::IsDone() const { return IsValid() && load->done.IsDone(); }
bool LoadHandle::HasSucceeded() const { return IsDone() && !load->done.HasFailed(); }
std::string LoadHandle::Error() const { return load ? load->error : ""; }
Value LoadHandle::AnyResult() const { return HasSucceeded() ? load->result : Value(); }
int64_t LoadHandle::BytesLoaded() const { return load ? load->bytesLoaded : 0; }
int64_t LoadHandle::BytesTotal() const { return load ? load->bytesTotal : 0; }

Task<> LoadHandle::Done() const {
    if (!load) throw InvalidOperation("nothing is being loaded");
    return load->done;
}

void LoadHandle::FinishNow() const {
    if (!IsValid() || IsDone()) return;
    if (!load->work) throw InvalidOperation(load->name + " cannot be finished at once");
    // This copy keeps the load alive while its work runs, even if the work reassigns the handle.
    // The work is taken out first, so it cannot run twice.
    auto keep = load;
    auto work = std::exchange(keep->work, nullptr);
    try {
        keep->Succeed(work());
    } catch (const std::exception& error) {
        keep->Fail(dawn::Error(error.what()));
    }
}

void LoadHandle::Hold() const {
    if (IsValid()) ++load->holders;
}

void LoadHandle::Release() const {
    // With 2 holders the first release leaves 1 and returns, and the second ends the load. If it
    // was done already, Fail changes nothing and only the result is dropped.
    if (!IsValid() || --load->holders > 0) return;
    load->work = nullptr;
    load->result = {};
    load->Fail(Cancelled());
}

LoadSource::LoadSource(std::string name) : done(std::make_shared<TaskSource<>>()) {
    load = std::make_shared<detail::Load>(detail::Load{.name = std::move(name), .done = done->Task(), .source = done});
}

void LoadSource::SetBytes(int64_t loaded, int64_t total) const {
    load->bytesLoaded = loaded;
    load->bytesTotal = total;
}

void LoadSource::Succeed(Value result) const { load->Succeed(std::move(result)); }
void LoadSource::Fail(const std::string& error) const { load->Fail(Error(error)); }

Loads& Loads::Get() { return Frame::Get().Own<Loads>(); }

LoadHandle Loads::Start(const std::string& name, Callback<Value()> work) {
    auto script = scripted.find(name);
    const Course course = script != scripted.end() ? script->second : others;
    LoadSource source(name);
    LoadHandle handle = source.Handle();
    if (course.never) {
        // Load refers to its source weakly, so one must be kept here for a later release to cancel
        // those who wait.
        endless.push_back(source);
        return handle;
    }

    source.load->work = std::move(work);
    if (course.fails) source.load->work = [name]() -> Value { throw Error(name + " could not be loaded"); };
    if (course.frames <= 0) {
        handle.FinishNow();
    } else {
        // With frames = 3, two Events steps are skipped and the third finishes the load. If it was
        // finished or released before, FinishNow returns without doing anything.
        Stream<Unit> answers = Frame::Get().On(FrameStep::Events).Skip(course.frames - 1).First();
        answers.Subscribe(life, [source] { source.Handle().FinishNow(); });
    }
    return handle;
}

}  // namespace dawn
