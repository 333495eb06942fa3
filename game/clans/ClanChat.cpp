/*
 * Fetches the wall of the clan, turns its entries into messages with time borders between them,
 * and sends what the player writes. UpdateChatState starts the regular loading; each load replaces
 * the whole list, then renews the mark for new messages and tells the listeners. Work that waits
 * for the server checks `life` afterwards, which ends when the entity is disabled, before it
 * touches the controller again.
 */
#include "game/clans/ClanChat.h"

#include <algorithm>

#include "engine/frame/Frame.h"
#include "engine/system/Device.h"
#include "engine/text/Format.h"
#include "framework/entities/EntityRx.h"
#include "framework/time/TimeSystem.h"
#include "framework/ui/UiManager.h"
#include "game/clans/ClanController.h"
#include "game/clans/ClanScreenIds.h"
#include "game/server/ServerLimits.h"

namespace dawn {

void ClanChatSettings::Describe(Fields& fields) {
    FIELDS(MessageLimit, MessageMask, MaxTimeSpanBetweenMessageInMinutes, TimeSpanLoadingMessagesInDays,
           ChatUpdateIntervalInSeconds, ChatUpdateInLazyModeEveryInterval);
}

void ClanChatStatus::Save(SaveStream& s) {
    s(LastMessageId);
    if (s.IsLoading()) LastMessageId = LimitedText(LastMessageId);
}

void ClanChatController::SetEntity(Entity& e) {
    EntityController::SetEntity(e);
    // Static, because `settings` keeps pointing at it on entities that bring none of their own.
    static const ClanChatSettings usual;
    settings = e.GetStaticComponent<ClanChatSettings>();
    if (!settings) settings = &usual;
    status = &e.GetOrAddComponent<ClanChatStatus>();
    ServicesRegistry::Register(UntilDisabled(e), *this);
    UntilDisabled(e).Add(Subscription([this] {
        loading.End();
        life.End();
    }));
}

// ---- one entry of the wall ----

namespace {

std::string Without(std::string text, std::string_view marker) {
    // Searches from the beginning each time, so a marker that only forms by the removal of another
    // goes too. An empty marker would never end the loop.
    for (size_t at; (at = text.find(marker)) != text.npos;) text.erase(at, marker.size());
    return text;
}

// "Anna;1736150400" is Anna, who left then.
std::string WithoutTimes(std::string text) {
    for (size_t at = 0; (at = text.find(';', at)) != text.npos;) {
        size_t end = at + 1;
        while (end < text.size() && text[end] >= '0' && text[end] <= '9') ++end;
        // The search goes on at the same place, where the next semicolon may now stand. One
        // without digits behind it stays in the text.
        if (end > at + 1) text.erase(at, end - at);
        else ++at;
    }
    return text;
}

// "Anna;1736150400;p12" was sent away: p12.
std::string WhoWasExpelled(const std::string& text) {
    const size_t at = text.rfind(";p");
    // Only digits may follow up to the end, so "Anna;pet" counts as nobody sent away.
    if (at == text.npos || text.find_first_not_of("0123456789", at + 2) != text.npos) return "";
    return text.substr(at + 1);
}

// False for what this game doesn't know.
bool ReadMessage(const ChatMessageData& data, ChatMessage& message) {
    static constexpr std::pair<std::string_view, ChatMessageKind> notes[] = {
        {"user_join_clan;", ChatMessageKind::Join},
        {"user_unjoin_clan;", ChatMessageKind::Leave},
        {"leader_changed;", ChatMessageKind::LeaderChanged},
    };
    message.Id = data.id;
    // Checked before the markers, so a player who types "user_join_clan;" still writes an ordinary
    // message.
    if (!data.userid.empty()) {
        message.kind = ClanController::Get()->IsMe(data.userid) ? ChatMessageKind::Mine : ChatMessageKind::Others;
        message.Text = Without(data.text, "simple;");
        message.UserId = data.userid;
        message.Name = data.username;
        message.AvatarId = data.avatarId;
        return true;
    }
    for (const auto& [marker, kind] : notes) {
        if (data.text.find(marker) == data.text.npos) continue;
        message.kind = kind;
        message.Text = Without(data.text, marker);
        if (kind == ChatMessageKind::Leave) {
            message.UserId = WhoWasExpelled(message.Text);
            // Cuts off the id and its semicolon: "Anna;1736150400;p12" loses 3 + 1 characters, and
            // WithoutTimes then leaves "Anna".
            if (!message.UserId.empty()) message.Text.resize(message.Text.size() - message.UserId.size() - 1);
            message.Text = WithoutTimes(message.Text);
        }
        return true;
    }
    return false;
}

ChatMessage TimeBefore(const ChatMessage& message, DateTime today) {
    const DateTime utc = DateTime::FromUnixSeconds(message.CreateAt);
    const DateTime local = Device::Get().ToLocal(utc);
    const Culture& culture = Device::Get().culture;
    const std::string time = ToText(local, "t", culture);
    ChatMessage border{
        .kind = ChatMessageKind::ShortTime, .Id = message.Id, .Text = time, .CreateAt = message.CreateAt};
    // `today` is the midnight at which the local day began. A message from 9:30 today shows only
    // the time, one from 23:50 yesterday the date as well.
    if (local > today) return border;
    border.kind = ChatMessageKind::Time;
    border.Text = ToText(local, "d", culture) + "    " + time;
    return border;
}

}  // namespace

// ---- all of them ----

Task<bool> ClanChatController::LoadMessages() {
    // Cancels the load before this one. Its answer may still arrive, and the check after the wait
    // keeps it from replacing newer messages.
    loading.Renew();
    if (!user || life.HasEnded()) co_return false;
    const CancellationToken cancel(loading);
    const int64_t oldest =
        (TimeSystem::Get().DateTimeNow() - TimeSpan::FromDays(settings->TimeSpanLoadingMessagesInDays)).UnixSeconds();
    const auto wall = co_await user->GetMessages(ClanController::Get()->Id(), oldest, cancel);
    if (life.HasEnded() || cancel.IsCancelled()) co_return false;
    isReached = wall.isValid;
    Take(wall.data);
    CheckNewMessages();
    // Comes last, so that listeners find the new list and the new mark together.
    updated.Emit();
    co_return wall.isValid;
}

void ClanChatController::StartLoading() {
    Start(life, [this](CancellationToken) -> Task<> { co_await LoadMessages(); });
}

void ClanChatController::Take(const std::vector<ChatMessageData>& wall) {
    messages.clear();
    const DateTime now = Device::Get().utcTime();
    const DateTime today = Device::Get().ToLocal(now).Date();
    const int64_t longest = int64_t{settings->MaxTimeSpanBetweenMessageInMinutes} * 60;
    for (const ChatMessageData& data : wall) {
        ChatMessage message;
        if (!ReadMessage(data, message)) continue;
        // `dtime` is used as an age in seconds: 300 means five minutes ago. Less than nothing
        // counts as 0, the beginning of 1970.
        message.CreateAt = std::max<int64_t>(now.UnixSeconds() - data.dtime, 0);
        // The last entry here is a message, never a border, as each border is followed at once by
        // its message. With 30 minutes allowed, a pause of 1800 seconds gets no border and one of
        // 1801 does.
        if (messages.empty() || message.CreateAt - messages.back().CreateAt > longest) {
            messages.push_back(TimeBefore(message, today));
        }
        messages.push_back(std::move(message));
    }
}

Task<ResponseData<EmptyResponse>> ClanChatController::SendSimpleMessage(std::string text) {
    if (!user) co_return ResponseData<EmptyResponse>::Error(ERROR_CODE_NOT_REGISTERED);
    // `unheard` is the text that got no answer yet. The same text sent again keeps its id, so both
    // attempts carry the same one; another text gets a new id.
    if (std::exchange(unheard, text) != text) sending = NewGuid();
    const auto response = co_await user->SendMessage(ClanController::Get()->Id(), "simple;" + text, sending);
    if (life.HasEnded()) co_return response;
    // An error code above 0 is an answer too. After any answer the same words count as a new
    // message.
    if (response.isValid || response.errorCode > 0) unheard.clear();
    // Brings the player's own message into the list. Whether this load succeeds doesn't change
    // what is returned.
    if (response.isValid) co_await LoadMessages();
    co_return response;
}

void ClanChatController::SeeLastMessages() {
    status->LastMessageId = messages.empty() ? "" : messages.back().Id;
    CheckNewMessages();
}

void ClanChatController::CheckNewMessages() {
    // Only the last id is compared, so the player's own message also counts as new until
    // SeeLastMessages is called.
    hasNewMessages = !messages.empty() && messages.back().Id != status->LastMessageId;
}

StackState ClanChatController::UpdateChatState() {
    return []() -> Task<> {
        ClanChatController* chat = Get();
        if (!chat) co_return;
        const auto tick = [chat, number = 0]() mutable {
            const int lazy = chat->settings->ChatUpdateInLazyModeEveryInterval, now = number++;
            // With an interval of 5, ticks 0, 5 and 10 load in any case, and those between only
            // while the chat is open. With 0, only the first tick loads without the chat.
            const bool isDue = lazy > 0 ? now % lazy == 0 : now == 0;
            if (!isDue && !UiManager::Get().IsShowing(Screens::ClanChatScreen)) return;
            chat->StartLoading();
        };
        // Bound to `life`, so the tick doesn't use the plain pointer `chat` after the entity is
        // disabled.
        Frame::Get().Every(chat->life, chat->settings->ChatUpdateIntervalInSeconds, tick);
        ClanController::Get()->Id().Changes().Subscribe(
            chat->life, [chat] { chat->StartLoading(); });  // what another clan wrote is gone
        co_await ServerUserController::Get()->WaitAtStart(chat->LoadMessages());
    };
}

}  // namespace dawn
