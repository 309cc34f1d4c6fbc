#pragma once

#include "engine/widgets/Image.h"
#include "engine/widgets/Text.h"
#include "game/Core/Assets/AssetsSubsystem.h"
#include "game/Core/Profile/ProfileSubsystem.h"
#include "game/Core/Services/AdsSubsystem.h"
#include "game/Kit/Loading/Loadable.h"
#include "game/Kit/Standing/Countdown.h"

namespace tindlewick::assets {

/// How to get more of an energy: a gift a day, some for an advertisement where there are any, and some for premium
/// currency. What the server offers is asked anew whenever a stock or the profile changes.
class EnergyInfoController : public Component {
public:
    static Task<> Open(EnergyType energyType);    ///< the popup in which it stands
    void Init(EnergyType energyType);             ///< another one than stamina
    Task<> ClaimDailyEnergy();
    Task<> ClaimAdEnergy();
    Task<> PurchaseEnergy();

private:
    struct Appearance {
        LocalizedString title, text;
        Sprite icon;
        FIELDS(title, text, icon)
    };
    void Created() override;
    Task<> Start() override;
    Task<> Refresh();
    void ShowGift();
    void ShowAdvertised();
    void ShowOffer();
    Task<> WatchAndClaim(std::string id, int amount);
    Task<> Purchase(int price);
    Task<> Receive(Ref<loading::Loadable> loadable, Task<> call);

    Asset<AssetsSubsystem> _assetsSubsystem;
    Asset<profile::ProfileSubsystem> _profileSubsystem;
    Asset<events::EventHub> _eventHub;
    Asset<ads::AdsSubsystem> _adsSubsystem;
    EnergyType _energyType = EnergyType::Stamina;
    Map<EnergyType, Appearance> _appearances;
    Ref<Text> _title, _description;
    std::vector<Ref<Image>> _icons;
    Ref<SceneObject> _advertised;
    Ref<Text> _dailyEnergyReward, _adEnergyReward, _payableEnergyReward, _energyPriceText, _remainingAdEnergyStocks,
        _remainingPayableEnergyStocks;
    Ref<loading::Loadable> _dailyEnergyLoadable, _adEnergyLoadable, _purchaseEnergyLoadable;
    Ref<standing::Countdown> _dailyRefreshCountdown, _adRefreshCountdown, _purchaseRefreshCountdown;
    FIELDS(_assetsSubsystem, _profileSubsystem, _eventHub, _adsSubsystem, _energyType, _appearances, _title,
           _description, _icons, _advertised, _dailyEnergyReward, _adEnergyReward, _payableEnergyReward,
           _energyPriceText, _remainingAdEnergyStocks, _remainingPayableEnergyStocks, _dailyEnergyLoadable,
           _adEnergyLoadable, _purchaseEnergyLoadable, _dailyRefreshCountdown, _adRefreshCountdown,
           _purchaseRefreshCountdown)
    OPERATIONS(ClaimDailyEnergy, ClaimAdEnergy, PurchaseEnergy)

    std::optional<wire::EnergyInfoResponse> _energyInfo;    // none before the first answer
    Latest _refresh;
};

}
