#pragma once

#include "framework/session/IGameCycle.h"
#include "framework/ui/testing/ScreenTest.h"
#include "game/app/App.h"
#include "game/modules/Center.h"
#include "game/modules/Module.h"
#include "game/resources/CurrencyProviders.h"
#include "game/sevendays/Event7D.h"

namespace dawn {

// A new game, in the first city, without its tutorials.
class CityTest : public PlayingTest {
protected:
    explicit CityTest(App::Options options = {.skipTutorials = true})
        : PlayingTest({.dataFolder = FreshFolder(), .seed = 1}) {
        App::Initialize(options);
        Pass(10);
        if (auto* week = Event7DService::Get()) week->SetShow();  // its screen would show itself
    }
    static ModuleController& Module(RefContext context) { return *ICenter::Current()->FindModule(context); }
    static void Give(Currency currency, BigNumber amount) { Data(currency)->Add(amount); }
    // The game is saved and begins anew.
    void Restart() {
        ServicesRegistry::Get<IGameCycle>()->TryCreateAutoSave();
        ServicesRegistry::Get<IGameCycle>()->Continue();
        Pass(20);
    }
    // Whether analytics have heard of that event.
    bool IsTold(const std::string& event) const {
        const auto& lines = host.outside.events.Lines();
        return std::ranges::any_of(lines, [&](const std::string& line) { return line.find(" " + event) != line.npos; });
    }
};

}  // namespace dawn
