#pragma once

#include "framework/core/SequenceSSM.h"
#include "game/server/ServerUserController.h"

namespace dawn {

enum class ChatMessageKind {
    Join,
    Leave,
    LeaderChanged,  // notes of the clan itself: the text is a member's name
    Mine,
    Others,
    Time,
    ShortTime,  // between messages that lie apart: with the date, or for today without
};

struct ChatMessage {
    ChatMessageKind kind = ChatMessageKind::Others;
    std::string Id, Text;
    int64_t CreateAt = 0;      // in seconds since 1970
    std::string UserId, Name;  // of the writer, or of who was sent away
    int AvatarId = -1;

    // Two of one kind with one id are the same message.
    bool operator==(const ChatMessage& other) const { return kind == other.kind && Id == other.Id; }
};

struct ClanChatSettings : SettingsComponent {
    int MessageLimit = 150;
    std::string MessageMask = "[a-zA-Z0-9а-яА-Я .,!?]{1,150}";
    int MaxTimeSpanBetweenMessageInMinutes = 3;  // a longer one is shown
    int TimeSpanLoadingMessagesInDays = 30;
    int ChatUpdateIntervalInSeconds = 30;
    int ChatUpdateInLazyModeEveryInterval = 6;  // while nobody reads
    void Describe(Fields& fields) override;
};
struct ClanChatStatus : Component {
    std::string LastMessageId;  // that the player has seen
    void Save(SaveStream& s) override { s(LastMessageId); }
};

// What the members of the player's clan write to each other, oldest first. It is loaded anew each time.
class ClanChatController : public EntityController, public IServerPart {
public:
    static ClanChatController* Get() { return ServicesRegistry::Get<ClanChatController>(); }

    const std::vector<ChatMessage>& Messages() const { return messages; }
    // After each load. One that failed leaves none, and `IsReached` is false.
    Stream<Unit> OnChatUpdated() const { return updated.Stream(); }
    bool IsReached() const { return isReached; }
    const Property<bool>& HasNewMessages() const { return hasNewMessages; }
    void SeeLastMessages();

    // Whether the server answered.
    Task<bool> LoadMessages();
    // True when it is there, and the messages are loaded.
    Task<bool> SendSimpleMessage(std::string text);

    const ClanChatSettings& Settings() const { return *settings; }

    // A step of every start: loads them, and again and again from then on.
    static StackState UpdateChatState();

    void SetEntity(Entity& e) override;
    void Setup(const std::shared_ptr<QuillonServerUser>& server) override { user = server; }

private:
    void StartLoading();
    void Take(const std::vector<ChatMessageData>& wall);
    void CheckNewMessages();

    const ClanChatSettings* settings = nullptr;
    ClanChatStatus* status = nullptr;
    std::shared_ptr<QuillonServerUser> user;
    std::vector<ChatMessage> messages;
    Subject<Unit> updated;
    Property<bool> hasNewMessages{false};
    bool isReached = true;
    Lifetime loading, life;
};

}  // namespace dawn
