#pragma once

#include <memory>

#include "engine/base/Value.h"
#include "engine/scene/Behaviour.h"
#include "framework/ui/TransitionMode.h"
#include "framework/ui/UiElementType.h"

namespace dawn {

struct UiElementInfo;

// What all screens and panels have in common. They derive from UIElement, below.
class UIElementBase : public Behaviour {
public:
    UIElementBase() { showing.EndWith(UntilDestroyed()); }

    // Does nothing when the context is not what it can show. One that is showing is filled anew.
    void Show(const Value& context = {}, TransitionMode mode = TransitionMode::OpenOrClose);
    void Hide(TransitionMode mode = TransitionMode::OpenOrClose);

    bool IsShowing() const { return isShowing; }
    // What it was shown with. It is kept alive until the next time.
    const Value& Context() const { return context; }
    // Gives true at each show and false at each hide.
    Stream<bool> Purges() const { return purges.Stream(); }
    // Ends with the next show or hide.
    Lifetime& Showing() { return showing; }

    // Whether nobody has to show it: as a part of something it is there from the start.
    virtual bool ShowsByItself() const { return false; }

    // How the screen manager opened it; none for the parts of a screen.
    const UiElementInfo* Info() const { return info.get(); }
    // Unknown for those that have no id.
    UiElementType Type() const;

protected:
    virtual bool CanShow(const Value& context) const { return true; }
    // Parts that are shown after it and hidden before it, with the same context. Those that can't show it stay as
    // they are.
    virtual std::vector<Handle<UIElementBase>> Children() const { return {}; }
    // May be called more than once in a row.
    virtual void OnHide() {}

    Lifetime showing;

private:
    friend class UiManager;
    virtual void Fill(const Value& context) = 0;
    void Disappear(TransitionMode mode);
    void RemoveLeftOver();

    std::shared_ptr<const UiElementInfo> info;
    Value context;
    Subject<bool> purges;
    std::vector<Handle<UIElementBase>> leftOver;  // parts that vanish together with it
    bool isShowing = false, isGone = false;
};

// A screen, or any part of one that is shown and hidden as a whole: a popup, a panel, a bubble. It shows one kind of
// thing, a class, an interface or a plain value, and names its widgets in Describe:
//
//     class QuestPanel : public UIElement<Quest> {
//         Handle<Label> description;
//         void Describe(Fields& fields) override { FIELDS(description); }
//         void OnShow(Quest& quest) override {
//             quest.State().Subscribe(showing, [this](QuestState state) { description->SetText(NameOf(state)); });
//         }
//     };
//
// docs/screens.md tells how to write one.
template <class T = void>
class UIElement : public UIElementBase {
protected:
    using Shown = std::conditional_t<std::is_polymorphic_v<T>, T&, std::conditional_t<std::is_class_v<T>, const T&, T>>;
    // Comes whenever there is something new to show.
    virtual void OnShow(Shown shown) = 0;
    bool CanShow(const Value& context) const override { return context.Is<T>(); }

private:
    void Fill(const Value& context) final {
        if constexpr (std::is_polymorphic_v<T>) OnShow(*context.Get<T>());
        else OnShow(context.Get<T>());
    }
};

// A screen that needs nothing, or takes what it can from its Context().
template <>
class UIElement<void> : public UIElementBase {
protected:
    virtual void OnShow() = 0;

private:
    void Fill(const Value&) final { OnShow(); }
};

// What makes the look of an element follow its showing: behaviours on the element's own object. They start what takes
// time and return at once. An element without any just appears and disappears.
class IElementShowHandler {
public:
    virtual ~IElementShowHandler() = default;
    virtual bool CanHandleShow(TransitionMode mode) const { return true; }
    virtual void OnElementShown(UIElementBase& element, TransitionMode mode) = 0;
};
class IElementHideHandler {
public:
    virtual ~IElementHideHandler() = default;
    virtual bool CanHandleHide(TransitionMode mode) const { return true; }
    virtual void OnElementHidden(UIElementBase& element, TransitionMode mode) = 0;
};

}  // namespace dawn
