/*
 * Runs events by name: the target of each describes itself to a searcher, which ignores its fields
 * and keeps a copy of the callback of the wanted action.
 */
#include "engine/content/EventList.h"

#include "engine/base/Fields.h"
#include "engine/base/Log.h"
#include "engine/base/Types.h"

namespace dawn {

namespace {

class FindAction : public Fields {
public:
    explicit FindAction(std::string_view wanted) : wanted(wanted) {}
    Callback<void()> found;

protected:
    void Visit(const Field&) override {}
    void VisitAction(std::string_view name, const Callback<void()>& action) override {
        // Nothing ends the search early, so of two actions with one name the later counts.
        if (name == wanted) found = action;
    }

private:
    std::string_view wanted;
};

}  // namespace

void EventCall::Describe(Fields& fields) {
    FIELD(target, Required());
    FIELD(action, Required());
}

void Invoke(const EventList& events) {
    // An action may destroy whoever holds the list.
    for (const EventCall& call : EventList(events)) {
        // Asked at each turn, because an action run before may have destroyed this target.
        if (!call.target) continue;
        FindAction find(call.action);
        call.target->Describe(find);
        if (find.found) find.found();
        else LogError(Types::NameFor(typeid(*call.target)) + " has no action " + call.action);
    }
}

}  // namespace dawn
