#pragma once

#include "framework/core/HierarchyMessage.h"
#include "framework/scenarios/ScenarioData.h"
#include "game/clans/ClanSupport.h"
#include "game/screens/clans/ClanParts.h"

namespace dawn {

// Asks the clan to speed something up. It stands wherever the player waits for something. Its looks are 0 without a
// clan, 1 when the clan can be asked, 2 when it has been.
class ClanSupportRequestPanel : public UIElement<MySupportRequest> {
public:
    Handle<Button> requestButton;
    Handle<SkinSwitcher> statusSwitcher;
    void Describe(Fields& fields) override;

protected:
    void OnShow(const MySupportRequest& request) override;
};

struct ClanApplySupportMessage {
    std::string SupportId;
};
class ClanSupportRequestElem : public UIElement<SupportRequestData> {
public:
    SpriteLoader avatar;
    Handle<Label> nickName, description;
    Handle<Button> supportButton;
    void Describe(Fields& fields) override;

protected:
    void OnShow(const SupportRequestData& request) override;
};

// Lists who in the clan asks for help.
class ClanSupportScreen : public UIElement<>, public IHierarchyHandler<ClanApplySupportMessage> {
public:
    Handle<Label> elapsedSupportCount;
    Handle<TimerText> timerText;
    Handle<ProgressBar> timeProgress;
    Handle<Button> updateRequestsButton;
    Handle<LoadIndicator> loadIndicator;
    Handle<Label> nobodyText;
    Handle<PanelsLayout<ClanSupportRequestElem>> clanSupportRequestsLayout;

    void OnMessage(const ClanApplySupportMessage& message) override { SendSupportToMember(message.SupportId); }
    void Describe(Fields& fields) override;

protected:
    void OnShow() override;

private:
    void UpdateClanSupportRequests();
    Task<> Load(CancellationToken cancel);
    void SendSupportToMember(std::string helpId);

    std::string helped;  // whom he helps already, though he may not see it yet
};

// Shows a badge at the button, as long as somebody asks whom the player can help.
void ShowSupportBadge(SceneObject& button, Lifetime& showing);

}  // namespace dawn
