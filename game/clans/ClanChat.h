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
    ShortTime,  // stand between messages that lie apart: the date and the time, or today only the time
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
    int MaxTimeSpanBetweenMessageInMinutes = 3;  // a longer pause is shown between them
    int TimeSpanLoadingMessagesInDays = 30;
    int ChatUpdateIntervalInSeconds = 30;
    int ChatUpdateInLazyModeEveryInterval = 6;  // while nobody reads, only every so many-th interval
    void Describe(Fields& fields) override;
};
struct ClanChatStatus : Component {
    std::string LastMessageId;  // that the player has seen
    void Save(SaveStream& s) override;
};

// What the members of the player's clan write to each other, oldest first. It is loaded anew each time.
class ClanChatController : public EntityController, public IServerPart {
public:
    static Found<ClanChatController> Get() { return ServicesRegistry::Get<ClanChatController>(); }

    const std::vector<ChatMessage>& Messages() const { return messages; }
    // Tells of each load. After one that failed there are no messages, and `IsReached` is false.
    Stream<Unit> OnChatUpdated() const { return updated.Stream(); }
    bool IsReached() const { return isReached; }
    const Property<bool>& HasNewMessages() const { return hasNewMessages; }
    void SeeLastMessages();

    // Loads the messages. False when the server did not answer.
    Task<bool> LoadMessages();
    // Sends a message. When it is there, the messages are loaded.
    Task<ResponseData<EmptyResponse>> SendSimpleMessage(std::string text);

    const ClanChatSettings& Settings() const { return *settings; }

    // A step of every start: loads the messages, and again and again from then on.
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
    std::string unheard, sending;  // a message whose answer was lost: it may have arrived
    Lifetime loading, life;
};

}  // namespace dawn
