#pragma once

#include "engine/canvas/ScrollView.h"
#include "engine/motion/Tween.h"
#include "game/clans/ClanChat.h"
#include "game/screens/clans/ClanParts.h"

namespace dawn {

// A note between messages: the time, or who came and went.
class ClanChatNoteItem : public UIElement<ChatMessage> {
public:
    Handle<Label> text;
    Handle<Button> inviteAgainButton;  // for the leader, who has sent somebody away
    void Describe(Fields& fields) override { FIELDS(text, inviteAgainButton); }

protected:
    void OnShow(const ChatMessage& message) override;
};
// What a member wrote. Its looks are 1 for the clan's leader, 0 for all others.
class UserClanChatItem : public UIElement<ChatMessage> {
public:
    SpriteLoader avatar;
    Handle<Label> username, text;
    Handle<SkinSwitcher> skin;
    void Describe(Fields& fields) override;

protected:
    void OnShow(const ChatMessage& message) override;
};
class MyClanChatItem : public UserClanChatItem {};

// Shows a message of any kind, so that one list can hold all.
class ClanChatItem : public UIElement<ChatMessage> {
public:
    Handle<ClanChatNoteItem> note;
    Handle<UserClanChatItem> other;
    Handle<MyClanChatItem> mine;
    void Describe(Fields& fields) override;

protected:
    void OnShow(const ChatMessage& message) override;
};

// The place where the player writes. Its looks are 0 ready, 1 nothing written, 2 sending.
class ClanChatInputPanel : public UIElement<TextInputParam> {
public:
    Handle<TextInputPanel> input;
    Handle<Button> sendButton;
    Handle<SkinSwitcher> sendSkin;
    // Tells when the server has a new message of the player's.
    Stream<Unit> OnSent() const { return sent.Stream(); }
    void Describe(Fields& fields) override;

protected:
    void OnShow(const TextInputParam& param) override;

private:
    Task<> SendMessage(CancellationToken cancel);
    std::string cachedMessage;
    bool isSending = false;
    Subject<Unit> sent;
};

class ClanChatScreen : public UIElement<> {
public:
    Handle<ClanBannerPanel> bannerPanel;
    Handle<Label> emptyState;
    Handle<PanelsLayout<ClanChatItem>> messages;
    Handle<Button> goToDownViewButton;
    Handle<ClanChatInputPanel> footer;
    // The view that the messages lie in.
    ScrollView& View() const { return *messages->Owner().GetAbove<ScrollView>(); }
    void Describe(Fields& fields) override;

protected:
    void OnShow() override;
    void OnHide() override;

private:
    void ShowMessages();
    void MakeRoom(float& height);
    void SeeWhatIsInSight();
    void GoToDownView();
    void ToggleGoToButton(bool isWanted);
    void RememberPlace();
    void KeepPlace(const std::vector<ChatMessage>& list);

    bool hadMessages = false;
    Tween goToDownTween;
    // The message that the player reads, and where it stands. None while he is at the newest one.
    std::optional<ChatMessage> read;
    float readAt = 0;
};

}  // namespace dawn
