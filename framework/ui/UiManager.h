#pragma once

#include <map>
#include <optional>
#include <typeinfo>
#include <vector>

#include "engine/base/Types.h"
#include "engine/tasks/Task.h"
#include "framework/ui/Aligners.h"
#include "framework/ui/UIElement.h"

namespace dawn {

// Of the screens that wait, those with a higher priority open first.
struct UiPriorities {
    static constexpr int Highest = 100, ClanEventReward = 51, MergeLeaderboardPlace = 51, MergeLeaderboard = 50,
                         RacingEvent = 40, Rate = 39, Default = 0, Offer = -10, ChainOfOffers = -20;
};

enum class ScalerType : int32_t {
    ExpandedSafe = 0,      // within what no notch covers
    ExpandedRaw = 20,      // the whole window
    ScaledByHeight = 100,  // the same here: the canvas always fits
    CustomRoot = 120
};

// How a class of elements opens. Screens say it where they are registered, others where they are asked for:
//
//     AddScreen<SettingsScreen>(types, Screens::Settings);
//     UiManager::Get().ShowUiElement(UiElementInfo::Of<Bubble>(), data);
struct UiElementInfo {
    bool allowOther = false;     // others may open while it is there, and it while others are
    bool ignoreSorting = false;  // stays where it is drawn
    // False: the back button does nothing while it is open. Unless it says so, one that allows others leaves it to
    // them.
    std::optional<bool> closesOnBack{};
    ScalerType scalerType = ScalerType::ExpandedSafe;
    Handle<SceneObject> root;  // for CustomRoot

    template <class T>
    static UiElementInfo Of(UiElementInfo options) {
        options.type = &typeid(T);
        options.make = [] { return std::shared_ptr<Object>(std::make_shared<T>()); };
        return options;
    }
    template <class T>
    static UiElementInfo Of() {
        return Of<T>(UiElementInfo());
    }
    // Finds a screen by its class's name, as content has it. Raises an error for one that isn't there.
    static UiElementInfo Named(const std::string& element);

    bool ClosesOnBack() const { return closesOnBack.value_or(!allowOther); }

    // ---- set by the functions above ----
    UiElementType elementType = UiElementType::Unknown;
    const std::type_info* type = nullptr;
    std::shared_ptr<Object> (*make)() = nullptr;
};

// Makes the class the one that opens under that id.
void AddScreen(UiElementType id, UiElementInfo info);
bool HasScreen(UiElementType id);
template <class T>
void AddScreen(Types& types, UiElementType id, UiElementInfo options = {}) {
    types.Add<T>();
    AddScreen(id, UiElementInfo::Of<T>(std::move(options)));
}

// How a request differs from the usual one.
struct UiCommand {
    TransitionMode mode = TransitionMode::OpenOrClose;
    bool force = false;            // also while something is open that allows no others
    bool ignorePreparing = false;  // also while something else is being loaded
    bool persistent = false;       // waits until it can open, instead of being refused
    int priority = UiPriorities::Default;
    Callback<bool()> condition{};  // asked when its turn comes
    // Is called with the element that was shown, or with none when it was refused.
    Callback<void(UIElementBase*)> callback{};
    std::optional<AlignSettings> align{};
    std::optional<CancellationToken> cancel{};  // drops it silently while it waits
};

// The only way to open a screen, popup or bubble:
//
//     UiManager::Get().ShowUiElement(Screens::CardInfo, card);
//
// Requests are looked through once a frame, after everything else, the highest priority first.
class UiManager {
public:
    static UiManager& Get();  // of the running game

    // Requests for screens are refused until this is called.
    void Initialize();
    // From here to Enable, requests are refused, those that wait, too. What is open stays.
    void Disable();
    void Enable() { isEnabled = true; }

    void ShowUiElement(UiElementType type, Value context = {}, UiCommand command = {});
    // Opens one that goes for good when it is hidden. Asked for again while it is open, it shows the new thing; of
    // those that allow others, such as bubbles, there may be many.
    void ShowUiElement(UiElementInfo info, Value context = {}, UiCommand command = {});

    void HideUiElement(UiElementType type, TransitionMode mode = TransitionMode::OpenOrClose);
    // Like all of these, it hides the last one opened first.
    void HideElementsExcept(TransitionMode mode, const std::vector<UiElementType>& types);
    // Refuses all that wait, too.
    void HideAllElements();
    void Purge();

    // ---- what is open, in the order in which it opened ----

    std::vector<Handle<UIElementBase>> ActiveElements() const;
    int NumberOfActiveElements() const { return static_cast<int>(ActiveElements().size()); }
    UIElementBase* GetActiveUiElement(UiElementType type) const;
    template <class T>
    T* GetActiveUiElement() const {
        for (const auto& element : ActiveElements()) {
            if (T* found = As<T>(element.Get())) return found;
        }
        return nullptr;
    }
    bool IsShowing(UiElementType type) const { return GetActiveUiElement(type) != nullptr; }
    template <class T>
    bool IsShowing() const {
        return GetActiveUiElement<T>() != nullptr;
    }

    // Whether something is open that allows no others.
    bool IsLocked() const;
    // Whether something was being loaded in the last pass, or is since.
    bool IsPreparingElement() const { return isPreparing; }
    // The number of screens that are being made at this moment.
    int PreparingElements() const { return preparing; }
    bool IsPreparingInner() const { return preparing > 0; }
    bool LockedOrPreparing() const { return IsLocked() || IsPreparingElement(); }
    int LastSortingOrder() const { return lastSortingOrder; }

    Stream<Handle<UIElementBase>> OnAfterShow() const { return afterShow.Stream(); }
    Stream<Handle<UIElementBase>> OnAfterHide() const { return afterHide.Stream(); }
    Stream<Unit> OnAfterUpdate() const { return afterUpdate.Stream(); }
    // Both tell once, at the end of a pass.
    Stream<Unit> OnNotPreparing() const;
    Stream<Unit> OnNotLockedOrPreparing() const;

    SceneObject* Root(ScalerType type) const;

    // How the screen of that id opens; none where there is no such screen.
    static std::shared_ptr<const UiElementInfo> GetInfo(UiElementType type);
    // For developers: logs the ids under which nothing opens, and those that several classes claim.
    static void WhatIsNotHere();

private:
    friend class UIElementBase;
    struct Request;
    using RequestPtr = std::shared_ptr<Request>;

    void NotifyShow(UIElementBase& element);
    void NotifyHide(UIElementBase& element);
    void Add(std::shared_ptr<const UiElementInfo> info, UiElementType type, Value context, UiCommand command);
    void Pass();
    void Visit(const RequestPtr& request);
    bool CanOpen(const Request& request) const;
    void Prepare(RequestPtr request);
    Task<Handle<UIElementBase>> GetInstance(std::shared_ptr<const UiElementInfo> info, CancellationToken cancel);
    void DestroyWhenGone(UIElementBase& element);
    void ShowNow(UIElementBase& element, const Request& request);

    Lifetime running;   // the passes
    Lifetime requests;  // those that have no token of their own
    bool isEnabled = false, isPreparing = false;
    int preparing = 0, lastSortingOrder = 0;
    std::vector<RequestPtr> queue;
    std::vector<Handle<UIElementBase>> active;
    std::map<UiElementType, Handle<UIElementBase>> instances;
    Handle<SceneObject> safeRoot, rawRoot;
    Subject<Handle<UIElementBase>> afterShow, afterHide;
    Subject<Unit> afterUpdate;
};

}  // namespace dawn
