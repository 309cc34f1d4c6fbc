#pragma once

#include "engine/widgets/Text.h"
#include "game/Core/Assets/AssetsSubsystem.h"
#include "game/Core/Profile/ProfileSubsystem.h"
#include "game/UI/Loading/Loadable.h"
#include "game/UI/Standing/Countdown.h"

namespace tindlewick::mainmenu {

/// How to get more of an energy: a gift a day, and some for premium currency. What the server offers is asked anew
/// whenever a stock or the profile changes.
class EnergyInfoController : public Component {
public:
    Task<> ClaimDailyEnergy();
    Task<> PurchaseEnergy();

private:
    Task<> Start() override;
    Task<> Refresh();
    void ShowGift();
    void ShowOffer();
    Task<> Purchase(int price);
    Task<> Receive(Ref<loading::Loadable> loadable, Task<> call);

    Asset<assets::AssetsSubsystem> _assetsSubsystem;
    Asset<profile::ProfileSubsystem> _profileSubsystem;
    Asset<events::EventHub> _eventHub;
    assets::EnergyType _energyType = assets::EnergyType::Stamina;
    Ref<Text> _dailyEnergyReward, _payableEnergyReward, _energyPriceText, _remainingPayableEnergyStocks;
    Ref<loading::Loadable> _dailyEnergyLoadable, _purchaseEnergyLoadable;
    Ref<standing::Countdown> _dailyRefreshCountdown, _purchaseRefreshCountdown;
    FIELDS(_assetsSubsystem, _profileSubsystem, _eventHub, _energyType, _dailyEnergyReward, _payableEnergyReward,
           _energyPriceText, _remainingPayableEnergyStocks, _dailyEnergyLoadable, _purchaseEnergyLoadable,
           _dailyRefreshCountdown, _purchaseRefreshCountdown)
    OPERATIONS(ClaimDailyEnergy, PurchaseEnergy)

    std::optional<wire::EnergyInfoResponse> _energyInfo;    // none before the first answer
    Latest _refresh;
};

}
