#pragma once

#include "engine/canvas/Controls.h"
#include "engine/tasks/Task.h"
#include "framework/assets/SpriteLoader.h"
#include "framework/ui/lists/PanelsLayout.h"

namespace dawn {

struct Avatar {
    SpriteSource picture;
    int index = -1;
    bool isSelected = false;
    Callback<void()> onChosen;
};
class AvatarCard : public UIElement<Avatar> {
public:
    SpriteLoader icon;
    Handle<Button> button;
    Handle<SceneObject> selectedOutline;

    void Describe(Fields& fields) override;

protected:
    void OnShow(const Avatar& avatar) override;
};

// The name and the portrait by which other players know this one.
class PersonalAccountPopup : public UIElement<> {
public:
    SpriteLoader playerIcon;
    Handle<InputField> playerName;
    Handle<PanelsLayout<AvatarCard>> avatars;
    Handle<Label> messageText;
    Handle<Button> confirmButton;

    void Describe(Fields& fields) override;

protected:
    void OnShow() override;

private:
    void AllowConfirming(const std::string& name);
    void Choose(std::string name, int avatarIndex);
    Task<> Confirm(CancellationToken cancel);

    std::string chosenName;
    int chosenAvatar = -1;
};

}  // namespace dawn
