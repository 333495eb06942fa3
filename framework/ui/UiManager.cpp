/*
 * Opens, tracks and hides screens on request. A request waits in the queue until Pass, once a
 * frame, hands it to Visit, which drops it, refuses it, leaves it for the next pass, shows an
 * element that is already open anew, or has Prepare load and build one in a task. Elements report
 * back through NotifyShow and NotifyHide, which keep the list of what is open; the lock and the
 * hiding methods go by that list. Nothing is accepted before Initialize, which also starts the
 * passes.
 */
#include "framework/ui/UiManager.h"

#include <algorithm>
#include <set>

#include "engine/base/Spent.h"
#include "engine/binding/Layouts.h"
#include "engine/binding/PanelItems.h"
#include "engine/canvas/Canvas.h"
#include "engine/canvas/ScrollView.h"
#include "engine/frame/Frame.h"
#include "engine/scene/World.h"
#include "framework/assets/AddressablesHelper.h"
#include "framework/ui/Companions.h"
#include "framework/ui/SafeArea.h"
#include "framework/ui/ScreenParts.h"

namespace dawn {

template <class List, class Item>
static bool IsIn(const List& list, const Item& item) {
    return std::ranges::find(list, item) != std::end(list);
}

// ---- which class opens under which id ----

static std::map<UiElementType, std::shared_ptr<const UiElementInfo>>& Screens() {
    // Made at first use, so that screens can be registered before anything else here has run.
    static std::map<UiElementType, std::shared_ptr<const UiElementInfo>> screens;
    return screens;
}

// Also those whose place another has taken.
static std::map<UiElementType, std::set<std::type_index>>& Claims() {
    static std::map<UiElementType, std::set<std::type_index>> claims;
    return claims;
}

// The last class registered for an id wins. Elements already made keep the info they were made
// with, as each registration creates a new one.
void AddScreen(UiElementType id, UiElementInfo info) {
    Claims()[id].insert(*info.type);
    info.elementType = id;
    Screens()[id] = std::make_shared<UiElementInfo>(std::move(info));
}

std::shared_ptr<const UiElementInfo> UiManager::GetInfo(UiElementType id) {
    auto found = Screens().find(id);
    // Being registered under the id is not enough: the class must be known to Types as well.
    const bool isKnown = found != Screens().end() && Types::Get().Find(std::type_index(*found->second->type));
    return isKnown ? found->second : nullptr;
}

UiElementInfo UiElementInfo::Named(const std::string& element) {
    // The class is known here by its name alone, so a sample is made and asked for its dynamic
    // type. The sample goes at the end; the type_info it leads to lasts as long as the program.
    const Type* type = Types::Get().Find(element);
    const auto sample = type && type->make ? std::dynamic_pointer_cast<UIElementBase>(type->make()) : nullptr;
    if (!sample) throw InvalidOperation("no screen is called " + element);
    const UIElementBase& made = *sample;
    return {.type = &typeid(made), .make = type->make};
}

bool HasScreen(UiElementType id) { return UiManager::GetInfo(id) != nullptr; }

void UiManager::WhatIsNotHere() {
    std::string missing;
    for (UiElementType id : ValuesOf<UiElementType>()) {
        if (id == UiElementType::Unknown || id == UiElementType::All) continue;
        if (std::ranges::count_if(Claims()[id], [](std::type_index type) { return Types::Get().Find(type); }) > 1)
            LogError("UI Manager: больше одного объекта с типом " + NameOf(id));
        if (!HasScreen(id)) missing += (missing.empty() ? "" : ", ") + NameOf(id);
    }
    LogMessage(missing.empty() ? "UI Manager: все на месте." : "UI Manager: отсутствуют " + missing);
}

// ---- requests ----

struct UiManager::Request {
    UiElementType type;
    std::shared_ptr<const UiElementInfo> info;  // looked up when the turn comes, for those made by id
    Value context;
    UiCommand command;

    void Answer(UIElementBase* element) const {
        if (command.callback) Guarded("answer to a screen request", [&] { command.callback(element); });
    }
};

UiManager& UiManager::Get() { return Frame::Get().Own<UiManager>(); }

void UiManager::Initialize() {
    // The roots outlive scenes and are made once; a later call starts the rest over beneath the
    // same ones.
    if (!rawRoot) {
        SceneObject& root = Canvas::Create("Screens").Owner();
        World::Get().KeepAcrossScenes(root);
        rawRoot = &root;
        safeRoot = &SceneObject::Create("SafeArea", &root);
        safeRoot->Add<SafeAreaRoot>();
    }
    active.clear();
    queue.clear();
    isPreparing = false;
    lastSortingOrder = 0;
    isEnabled = true;
    requests.Renew();
    // Ends the subscription of an earlier call; otherwise there would be two passes a frame.
    running.Renew();
    Frame::Get().On(FrameStep::Screens).Subscribe(running, [this] { Pass(); });
}

void UiManager::Disable() {
    // Comes before Purge, so that a callback that answers its refusal with a new request is
    // refused at once.
    isEnabled = false;
    Purge();
}

SceneObject* UiManager::Root(ScalerType type) const {
    // All other types get the safe root, CustomRoot too: GetInstance takes that one from the info
    // before it would ask here.
    return type == ScalerType::ExpandedRaw || type == ScalerType::ScaledByHeight ? rawRoot.Get() : safeRoot.Get();
}

void UiManager::ShowUiElement(UiElementType type, Value context, UiCommand command) {
    Add(nullptr, type, std::move(context), std::move(command));
}

void UiManager::ShowUiElement(UiElementInfo info, Value context, UiCommand command) {
    // With Unknown as its type, Visit doesn't look for an open element by id; GetInstance compares
    // classes instead.
    Add(std::make_shared<UiElementInfo>(std::move(info)), UiElementType::Unknown, std::move(context),
        std::move(command));
}

void UiManager::Add(std::shared_ptr<const UiElementInfo> info, UiElementType type, Value context, UiCommand command) {
    auto request = std::make_shared<Request>(type, std::move(info), std::move(context), std::move(command));
    // The callback runs here, before the caller gets control back.
    if (!isEnabled) return request->Answer(nullptr);
    // A request without a token of its own ends with the lifetime that Purge renews.
    if (!request->command.cancel) request->command.cancel = CancellationToken(requests);
    queue.push_back(std::move(request));
}

// ---- the pass ----

void UiManager::Pass() {
    // Sorted upwards and visited from the back. With A at 0, B at 40 and C at 0, added in that
    // order, the queue becomes A, C, B and the visits go B, C, A: among equals the latest comes
    // first.
    std::ranges::stable_sort(queue, {}, [](const RequestPtr& request) { return request->command.priority; });
    // Visits erase from the queue and callbacks may add to it, so the loop goes over a copy. What
    // is added meanwhile waits for the next pass.
    const std::vector<RequestPtr> waiting = queue;
    for (auto request = waiting.rbegin(); request != waiting.rend(); ++request) {
        // An earlier visit may have led to a Purge, which has already answered this one.
        if (IsIn(queue, *request)) Guarded("screen request", [&] { Visit(*request); });
    }
    // Cleared here and nowhere else during play, so a screen that loads within a frame still
    // counts as preparing until the pass ends. It must be set before the signal, whose listeners
    // read it.
    isPreparing = preparing > 0;
    afterUpdate.Emit();
}

void UiManager::Visit(const RequestPtr& request) {
    const UiCommand& command = request->command;
    // Cancelled by its owner: it goes without an answer.
    if (command.cancel->IsCancelled()) return (void)std::erase(queue, request);
    auto refuse = [&] {
        // Erased before the answer, so that the callback finds the queue without it. The reference
        // stays good, as it points into the copy that Pass holds.
        std::erase(queue, request);
        request->Answer(nullptr);
    };
    // A persistent request is asked again in the next pass.
    if (command.condition && !command.condition()) return command.persistent ? void() : refuse();

    if (!request->info) {
        request->info = GetInfo(request->type);
        // An unknown id is refused even when the request is persistent, or it would wait and warn
        // each frame.
        if (!request->info) {
            LogWarning("nothing opens under the id " + std::string(NameOf(request->type)));
            return refuse();
        }
    }
    // What is open already is shown anew without asking CanOpen: neither a lock nor loading holds
    // it back.
    if (UIElementBase* open = request->type == UiElementType::Unknown ? nullptr : GetActiveUiElement(request->type)) {
        std::erase(queue, request);
        ShowNow(*open, *request);
        return request->Answer(open);
    }
    if (CanOpen(*request)) {
        std::erase(queue, request);
        Prepare(request);
    } else if (!command.persistent) {
        refuse();
    }
}

bool UiManager::CanOpen(const Request& request) const {
    const UiCommand& command = request.command;
    // The two exceptions are separate. With force alone, a request still fails while another
    // screen is loading; with ignorePreparing alone, it still fails while a locking screen is
    // open.
    return (command.ignorePreparing || preparing == 0) && (command.force || request.info->allowOther || !IsLocked());
}

void UiManager::Prepare(RequestPtr request) {
    // Counted before the task starts, so that later requests of the same pass find the way taken
    // while it loads.
    ++preparing;
    isPreparing = true;
    // The request's own token may know nothing of Purge, so a second one watches for that: a
    // screen purged while loading is not shown, and its caller gets none.
    Start(running, [this, request, wanted = CancellationToken(requests)](CancellationToken) -> Task<> {
        Handle<UIElementBase> element;
        try {
            element = co_await GetInstance(request->info, *request->command.cancel);
            const bool isPurged = wanted.IsCancelled();
            if (element && !isPurged) ShowNow(*element, *request);
            // Refused: nobody will hide it.
            if (element && !element->IsShowing() && element->Type() == UiElementType::Unknown)
                DestroyWhenGone(*element);
            if (isPurged) element = nullptr;
        } catch (...) {
            // A cancelled load that raises an error ends here too, so the count goes down and the
            // caller gets an answer.
            LogCurrentException("opening " + Types::NameFor(*request->info->type));
            element = nullptr;
        }
        --preparing;
        request->Answer(element.Get());
    });
}

// A screen is kept when it is hidden; what has no id is made anew once it is closed.
Task<Handle<UIElementBase>> UiManager::GetInstance(std::shared_ptr<const UiElementInfo> info,
                                                   CancellationToken cancel) {
    const UiElementType id = info->elementType;
    // One instance for each id. An empty handle, for one never made or gone since, leads on to
    // making it.
    if (id != UiElementType::Unknown && instances[id]) co_return instances[id];
    const auto open = std::ranges::find_if(active, [&](const Handle<UIElementBase>& other) {
        return other && !other->Info()->allowOther && other->Type() == id && *other->Info()->type == *info->type;
    });
    // Both must forbid others for the open one to be used again; bubbles that allow others get a
    // new element each time.
    if (open != active.end() && !info->allowOther) co_return *open;
    const std::string name = Types::NameFor(*info->type);
    Loaded<Layout> layout;
    // A class without a layout of its name goes on without loading. The loaded one is held until
    // the end of this coroutine, past the building.
    if (Assets::Get().TypeOf(name) == "Layout") {
        layout = co_await AddressablesHelper::Get().GetAssetAsync<Layout>({.guid = name}, cancel);
    }
    // Nothing has been made up to here, so a cancelled request leaves nothing to take down.
    cancel.ThrowIfCancelled();
    SceneObject* root = info->scalerType == ScalerType::CustomRoot ? info->root.Get() : Root(info->scalerType);
    if (!root) co_return nullptr;
    auto element = std::dynamic_pointer_cast<UIElementBase>(info->make());
    // Set before the element is built or shown: Type() reads it, and without it Show and Hide
    // would not notify the manager.
    element->info = info;
    // Taken now, because the pointer is moved away below.
    Handle<UIElementBase> made = element.get();
    {
        const Spent here("its widgets");
        BuildScreen(SceneObject::Create(name, root), std::move(element));
    }
    // Kept after the building, so that one that failed is made anew at the next request.
    if (id != UiElementType::Unknown) instances[id] = made;
    co_return made;
}

namespace {

// The wheel takes away what a bubble explains, and lists go on to other things in its place.
struct GoesWithTheWheel : Behaviour, IScrollHandler {
    Handle<UIElementBase> bubble;
    void OnScroll(PointerEvent&) override {
        if (bubble) bubble->Hide();
    }
};

}  // namespace

void UiManager::ShowNow(UIElementBase& element, const Request& request) {
    Canvas* canvas = element.Owner().Get<Canvas>();
    // Each show takes the next number, so an element shown again also rises above the rest.
    if (canvas && !element.Info()->ignoreSorting) canvas->order = ++lastSortingOrder;
    const bool wasShowing = element.IsShowing();
    const Spent here("what it shows");
    // Show makes the same check and quietly does nothing; this one is for the log.
    if (!element.CanShow(request.context))
        LogWarning("nothing opens: " + Types::NameFor(typeid(element)) + " can't show what it is asked for");
    element.Show(request.context, request.command.mode);
    // Show skips the show handlers for an element that is showing already, so its place for the
    // back button is renewed here.
    if (auto* back = element.Owner().Get<HideOnBackButton>(); back && wasShowing && element.IsShowing())
        back->ComeToTheTop();
    if (!request.command.align) return;
    // A copy, because the alignment is repeated after the request has gone.
    AlignSettings settings = *request.command.align;
    if (!settings.masterFrame) settings.masterFrame = safeRoot;
    const auto align = [&element, settings] {
        // The layout is rebuilt first, as the new content may have changed the size that is
        // aligned.
        RebuildLayout(element.Owner());
        if (auto* aligner = element.Owner().Get<IElementAligner>()) aligner->Align(settings);
        else AlignUtility::AlignElement(element.Owner(), settings);
    };
    align();
    // A window that closes by itself, as that of a raid at its end, takes along what explains a thing in it.
    Handle<UIElementBase> window;
    if (ShapeOf(element) == PanelShape::Bubble && !element.Owner().Get<AutoHide>() && settings.anchorFrame) {
        for (const auto& open : ActiveElements()) {
            // The list is in order of opening, so of several windows around the anchor the one
            // opened last is kept.
            if (settings.anchorFrame->IsBelow(open->Owner())) window = open;
        }
    }
    // In a window of another size the control lies elsewhere, and has got there two frames later.
    auto follow = [&element, window, align, size = Screen::Get().PixelSize()]() mutable {
        if (window && !window->IsShowing()) return element.Hide();
        if (size == Screen::Get().PixelSize()) return;
        // Remembered at once, so that one change of size leads to one new alignment. That one is
        // dropped if the element hides within the two frames.
        size = Screen::Get().PixelSize();
        Frame::Get().AfterFrames(element.Showing(), 2, align);
    };
    Frame::Get().On(FrameStep::Screens).Subscribe(element.Showing(), follow);
    const auto* list = settings.anchorFrame ? settings.anchorFrame->GetAbove<ScrollView>() : nullptr;
    if (!list || ShapeOf(element) != PanelShape::Bubble) return;
    auto& wheel = list->Owner().Add<GoesWithTheWheel>();
    wheel.bubble = &element;
    // The behaviour sits on the list, which outlasts the bubble, so it is removed when this
    // showing ends; otherwise each bubble would leave one behind.
    element.Showing().Add(Subscription([wheel = Handle(&wheel)] { Destroy(wheel.Get()); }));
}

// ---- what is open ----

void UiManager::NotifyShow(UIElementBase& element) {
    if (!IsIn(active, &element)) active.emplace_back(&element);
    afterShow.Emit(&element);
}

void UiManager::NotifyHide(UIElementBase& element) {
    // Handles whose element is gone are swept out as well.
    std::erase_if(active, [&](const auto& open) { return !open || open == &element; });
    // Destruction waits for a later frame, so the listeners of afterHide still get a living
    // element.
    if (element.Type() == UiElementType::Unknown) DestroyWhenGone(element);
    afterHide.Emit(&element);
}

void UiManager::DestroyWhenGone(UIElementBase& element) {
    auto destroy = [&element] {
        // It may be shown again before that frame comes, and then it stays.
        Frame::Get().Next(element.UntilDestroyed(), [&element] {
            if (!element.IsShowing()) Destroy(&element.Owner());
        });
    };
    // One that fades away is still active; its object goes once it has been switched off.
    if (!element.Owner().IsActive()) destroy();
    else element.Owner().ActiveChanges().First().Subscribe(element.UntilDestroyed(), destroy);
}

std::vector<Handle<UIElementBase>> UiManager::ActiveElements() const {
    // A copy, so callers can hide elements while they go through it, although hiding changes the
    // list itself.
    std::vector<Handle<UIElementBase>> open = active;
    std::erase(open, nullptr);
    return open;
}

UIElementBase* UiManager::GetActiveUiElement(UiElementType type) const {
    for (const Handle<UIElementBase>& element : active) {
        if (element && element->Type() == type) return element.Get();
    }
    return nullptr;
}

bool UiManager::IsLocked() const {
    return std::ranges::any_of(active,
                               [](const Handle<UIElementBase>& open) { return open && !open->Info()->allowOther; });
}

// ---- hiding ----

template <class Choose>
static void HideWhere(const std::vector<Handle<UIElementBase>>& open, TransitionMode mode, Choose isMeant) {
    for (auto element = open.rbegin(); element != open.rend(); ++element) {
        // Hiding one may hide or destroy others of the list, so each is looked at again when its
        // turn comes.
        if (*element && (*element)->IsShowing() && isMeant((*element)->Type()))
            Guarded("hiding a screen", [&] { (*element)->Hide(mode); });
    }
}

void UiManager::HideUiElement(UiElementType type, TransitionMode mode) {
    HideWhere(ActiveElements(), mode, [&](UiElementType other) { return other == type; });
}

// Elements without an id count as Unknown, so bubbles go too unless Unknown is among the types.
void UiManager::HideElementsExcept(TransitionMode mode, const std::vector<UiElementType>& types) {
    HideWhere(ActiveElements(), mode, [&](UiElementType other) { return !IsIn(types, other); });
}

void UiManager::HideAllElements() {
    // Comes first, so that nothing still loading appears after the rest has been hidden.
    Purge();
    HideWhere(ActiveElements(), TransitionMode::OpenOrClose, [](UiElementType) { return true; });
}

void UiManager::Purge() {
    // Stops what is loading from being shown. It precedes the answers, so that requests made by
    // their callbacks get a fresh token.
    requests.Renew();
    // Taken out whole: what callbacks ask for lands in the new queue and is not refused with the
    // old.
    const std::vector<RequestPtr> refused = std::exchange(queue, {});
    for (auto request = refused.rbegin(); request != refused.rend(); ++request) (*request)->Answer(nullptr);
}

// ---- waiting until the way is free ----

Stream<Unit> UiManager::OnNotPreparing() const {
    // Tested at the end of a pass, not when subscribing: even if the way is free now, the signal
    // comes with the next pass.
    return OnAfterUpdate().First([this](Unit) { return !IsPreparingElement(); });
}

Stream<Unit> UiManager::OnNotLockedOrPreparing() const {
    return OnAfterUpdate().First([this](Unit) { return !LockedOrPreparing(); });
}

}  // namespace dawn
