/*
 * Runs the clan chat: a scrolling list of messages, a field to write in, and a button that leads
 * back to the newest message. Each chat update goes through ShowMessages, which notes the reading
 * place, fills the list anew and then restores that place or goes to the end. Scrolling and
 * updates both end in SeeWhatIsInSight, which toggles the button and marks messages as seen. The
 * input panel sends on its own and reports success through a stream, on which the screen scrolls
 * down.
 */
#include "game/screens/clans/ClanChatScreen.h"

#include <algorithm>

#include "engine/canvas/Canvas.h"
#include "engine/scene/RectTransform.h"
#include "engine/text/Markup.h"
#include "framework/localization/Tokens.h"
#include "framework/ui/lists/Scrolling.h"
#include "framework/ui/motions/Motions.h"
#include "framework/ui/popups/Notifications.h"
#include "game/account/Avatars.h"

namespace dawn {

// ---- one message ----

void ClanChatNoteItem::OnShow(const ChatMessage& message) {
    // For these three kinds the message text is a name that goes into a localized sentence. Any
    // other kind has no key, and its text is shown as it came.
    const char* key = message.kind == ChatMessageKind::Join            ? "{clanChat.joined}"
                      : message.kind == ChatMessageKind::Leave         ? "{clanChat.left}"
                      : message.kind == ChatMessageKind::LeaderChanged ? "{clanChat.leads}"
                                                                       : nullptr;
    text->SetText(key ? LocalizableText{key}.Localize({Tokens::Name(message.Text)}) : message.Text);
    // A leave note counts as an expulsion when it carries a user id, which is also what the new
    // invitation needs.
    const bool isExpelled = message.kind == ChatMessageKind::Leave && !message.UserId.empty();
    inviteAgainButton->Owner().SetActive(isExpelled && ClanController::Get()->IsLeader());
    // The button goes away after a valid answer. After a failed one it stays, so that the leader
    // can try again.
    inviteAgainButton->Clicks().Subscribe(showing, [this, uid = message.UserId] {
        Start(showing, [this, uid](CancellationToken) -> Task<> {
            const auto response = co_await ClanController::Get()->InviteAgain(uid);
            if (response.isValid) inviteAgainButton->Owner().SetActive(false);
        });
    });
}

void UserClanChatItem::OnShow(const ChatMessage& message) {
    avatar.LoadImmediate(CustomizableAvatar(message.Name, message.AvatarId).Portrait());
    username->SetText(Literal(message.Name));
    text->SetText(Literal(message.Text));
    skin->ActivateSkin(message.UserId == ClanController::Get()->ClanLeaderId().Get());
}
void UserClanChatItem::Describe(Fields& fields) { FIELDS(avatar, username, text, skin); }

void ClanChatItem::OnShow(const ChatMessage& message) {
    const bool isMine = message.kind == ChatMessageKind::Mine, isOther = message.kind == ChatMessageKind::Others;
    UIElementBase* shown = isMine    ? static_cast<UIElementBase*>(mine.Get())
                           : isOther ? static_cast<UIElementBase*>(other.Get())
                                     : note.Get();
    // A list panel can be given a message of another kind than before, so the views of the other
    // kinds have to go first, or two would lie on top of each other.
    for (UIElementBase* each : {static_cast<UIElementBase*>(mine.Get()), static_cast<UIElementBase*>(other.Get()),
                                static_cast<UIElementBase*>(note.Get())}) {
        if (each != shown && each->IsShowing()) each->Hide(TransitionMode::Force);
    }
    shown->Show(message);
}
void ClanChatItem::Describe(Fields& fields) { FIELDS(note, other, mine); }

// ---- writing ----

void ClanChatInputPanel::OnShow(const TextInputParam& param) {
    // A sending that was cut off when the panel was hidden may not have reached its own reset, and
    // the flag would then block the button in the next showing.
    isSending = false;
    // Subscribed before the input is shown, so that a change of text caused by Show is not missed.
    // This is the stream that fills cachedMessage, which is what gets sent.
    input->OnTextChanged().Subscribe(showing, [this](const std::string& text) {
        cachedMessage = text;
        sendSkin->ActivateSkin(text.empty());
    });
    input->SetInteractable(true);
    input->Show(param);
    input->textField->Changes().Subscribe(showing,
                                          [this](const std::string& text) { sendSkin->ActivateSkin(text.empty()); });
    // Confirming in the field clicks the button, so both ways pass the same check for empty text
    // and a running sending.
    input->textField->Confirmed().Subscribe(showing, [this] { sendButton->Click(); });
    sendButton->Clicks().Subscribe(showing, [this] {
        if (cachedMessage.empty() || isSending) return;
        Start(showing, [this](CancellationToken cancel) { return SendMessage(cancel); });
    });
}

Task<> ClanChatInputPanel::SendMessage(CancellationToken cancel) {
    isSending = true;
    sendSkin->ActivateSkin(2);
    input->SetInteractable(false);
    const auto response = co_await WaitFor(ClanChatController::Get()->SendSimpleMessage(cachedMessage), cancel);
    isSending = false;
    input->SetInteractable(true);
    if (response.isValid) {
        // Showing the input with its first parameter again puts it back to its starting text.
        // After a failure this is left out, so what was written is still there for another try.
        input->Show(Context().Get<TextInputParam>());
        sent.Emit();
    } else {
        // A code above zero comes with a description of its own. Everything else gets the general
        // text.
        ShowError(response.errorCode > 0 ? ServerErrorDescription(response.errorCode)
                                         : LocalizableText{"{clanChat.notSent}"}.Localize());
    }
    input->textField->Focus();  // for the next line
}
void ClanChatInputPanel::Describe(Fields& fields) { FIELDS(input, sendButton, sendSkin); }

// ---- all of it ----

constexpr float NearTheEnd = 0.05f;

// The reading place and hadMessages are reset before the first ShowMessages, which uses both.
// Otherwise the last showing's place would be restored.
void ClanChatScreen::OnShow() {
    ClanChatController& chat = *ClanChatController::Get();
    read.reset();
    hadMessages = false;
    footer->Show(TextInputParam{chat.Settings().MessageLimit, chat.Settings().MessageMask, "", {"{clanChat.hint}"}});
    ClanController::Get()->Banner().Subscribe(showing, [this](const ClanBanner& banner) { bannerPanel->Show(banner); });
    goToDownViewButton->Clicks().Subscribe(showing, [this] { GoToDownView(); });
    footer->OnSent().Subscribe(showing, [this] { GoToDownView(); });
    // It hangs from the view and not from the content, so it does not scroll away with the
    // messages.
    goToDownViewButton->Owner().SetParent(&View().Owner(), false);
    CanvasGroup& button = goToDownViewButton->Owner().GetOrAdd<CanvasGroup>();
    // The group has to exist and start out hidden before ShowMessages, because ToggleGoToButton
    // fetches it without a check and compares with its interactable flag.
    button.alpha = 0;
    button.interactable = button.blocksTaps = false;
    ShowMessages();
    chat.OnChatUpdated().Subscribe(showing, [this] { ShowMessages(); });
    View().Positions().Subscribe(showing, [this] { SeeWhatIsInSight(); });
    // The height starts at 0, so the first frame counts as growth and moves nothing.
    Frame::Get().On(FrameStep::Update).Subscribe(showing, [this, height = 0.0f]() mutable { MakeRoom(height); });
    Message::Receive<ClanLeaveMessage>().Subscribe(showing, [this] { Hide(); });
}

// A long text takes its room from the messages. They go up with it, so that the last one stays in sight.
void ClanChatScreen::MakeRoom(float& height) {
    // The exchange stores the new height and yields the old one. If the view shrinks from 400 to
    // 360, lost is 40. With content of 1000 standing at 600, below is 40 too, and the content
    // moves to 640, its new end. The clamp keeps it from going past that end.
    const float now = View().Owner().Rect()->Size().y, lost = std::exchange(height, now) - now;
    RectTransform& content = *View().content->Rect();
    const float below = content.Size().y - now - content.anchoredPosition.y;
    if (lost > 0) content.anchoredPosition.y += std::clamp(below, 0.0f, lost);
}

void ClanChatScreen::SeeWhatIsInSight() {
    ClanChatController& chat = *ClanChatController::Get();
    // Content that fits into the view has nothing to scroll, so it counts as being at the end
    // whatever the position says.
    const bool isLong = View().content->Rect()->Size().y > View().Owner().Rect()->Size().y;
    const bool isScrolled = isLong && View().NormalizedPosition().y > NearTheEnd;
    ToggleGoToButton(isScrolled);
    // Messages count as seen when the player is at the end, not merely when they have arrived.
    if (!isScrolled && chat.HasNewMessages()) chat.SeeLastMessages();
}

void ClanChatScreen::OnHide() {
    messages->Hide();
    footer->Hide();
}

void ClanChatScreen::ShowMessages() {
    const ClanChatController& chat = *ClanChatController::Get();
    const std::vector<ChatMessage>& list = chat.Messages();
    // Has to come before ShowAll, as it reads the old messages and positions from the panels.
    RememberPlace();
    emptyState->SetText(LocalizableText{chat.IsReached() ? "{clanChat.empty}" : "{clanChat.noAnswer}"}.Localize());
    // An empty list right after a filled one shows no text while the chat is reached, so a reload
    // does not flash. If the next update is empty as well, hadMessages is false by then and the
    // text appears.
    emptyState->Owner().SetActive(list.empty() && (!hadMessages || !chat.IsReached()));
    hadMessages = !list.empty();
    messages->ShowAll(list);
    if (list.empty()) return;
    KeepPlace(list);
    SeeWhatIsInSight();
}

void ClanChatScreen::GoToDownView() { ScrollToNormalizedPosition(View(), 0, 0.2f); }

void ClanChatScreen::ToggleGoToButton(bool isWanted) {
    CanvasGroup& button = *goToDownViewButton->Owner().Get<CanvasGroup>();
    // This is called on every scroll step, and without the early return each one would start the
    // fade again.
    if (button.interactable == isWanted) return;
    button.interactable = button.blocksTaps = isWanted;
    goToDownTween.Kill();
    goToDownTween = FadeTo(&button, isWanted ? 1 : 0, isWanted ? 0.5f : 0.2f).SetTime(TimeKind::Unscaled);
    goToDownTween.Play(showing);
}

// Remembers where the first message stands that can be seen. An empty list, which may come while another one is loaded,
// changes nothing.
void ClanChatScreen::RememberPlace() {
    const auto shown = messages->Panels();
    if (shown.empty()) return;
    read.reset();
    // Position 0 is the bottom. Near it nothing is remembered, which makes KeepPlace follow the
    // newest message.
    if (View().NormalizedPosition().y <= NearTheEnd) return;
    const float top = View().Owner().Rect()->WorldRect().Top();
    for (const ClanChatItem* item : shown) {
        const Rect place = item->Owner().Rect()->WorldRect();
        // A panel whose lower edge is at or above the view's top is out of sight. The first one
        // that passes may still be partly cut off.
        if (place.y >= top) continue;
        read = item->Context().Get<ChatMessage>();
        readAt = place.Top();
        return;
    }
}

void ClanChatScreen::KeepPlace(const std::vector<ChatMessage>& list) {
    // The list must not be empty here, as size() - 1 would wrap around. ShowMessages returns
    // before that.
    const auto found = read ? std::ranges::find(list, *read) : list.end();
    if (found == list.end()) {
        messages->Reveal(list.size() - 1);
        View().SetNormalizedPosition({0, 0});
        return;
    }
    // The message may have another index now, so its panel is revealed first and then shifted to
    // the old height. If its top stood at 500 and is now at 460, the content goes up by 40.
    const UIElementBase* panel = messages->Reveal(static_cast<size_t>(found - list.begin()));
    if (panel) View().content->Rect()->anchoredPosition.y += readAt - panel->Owner().Rect()->WorldRect().Top();
}

void ClanChatScreen::Describe(Fields& fields) { FIELDS(bannerPanel, emptyState, messages, goToDownViewButton, footer); }

}  // namespace dawn
