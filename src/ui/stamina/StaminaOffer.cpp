/*
 * Opens the popup for meat and gives it a way to the jewel layer. Cancelling there calls show
 * again with the same arguments, so the player comes back to the meat. The screen and the menu are
 * held by reference and must outlive both layers, while the outcomes are copied.
 */
#include "ui/stamina/StaminaOffer.h"

#include "ui/frame/RZCommonMenu.h"
#include "ui/stamina/StaminaRecoverMagicStoneLayer.h"
#include "ui/stamina/StaminaRecoveryPopupLayer.h"

void StaminaOffer::show(RZSceneBase& screen, RZCommonMenu& menu, int needed,
                        const Outcomes& outcomes) {
    const auto useJewel = [&screen, &menu, needed, outcomes] {
        menu.addLayerAboveHeaderMenu(StaminaRecoverMagicStoneLayer::create(
            screen,
            {.recovered = outcomes.recovered, .cancelled = [&screen, &menu, needed, outcomes] {
                 show(screen, menu, needed, outcomes);
             }}));
    };
    menu.addLayerAboveHeaderMenu(StaminaRecoveryPopupLayer::create(
        StaminaRecoveryPlan::forQuests(needed),
        {.recovered = outcomes.recovered, .cancelled = outcomes.cancelled, .useJewel = useJewel}));
}
