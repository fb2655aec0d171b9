/*
 * Shows the layer for recovering stamina with jewels over an otherwise empty screen. Both the
 * layer's callbacks and the back button end in leave, which goes to the gacha bar.
 */
#include "scenes/shop/StaminaRecoverScene.h"

#include "scenes/gacha/BarLook.h"
#include "sound/SoundManager.h"
#include "text/stamina_recover.h"
#include "ui/frame/RZCommonMenu.h"
#include "ui/stamina/StaminaRecoverMagicStoneLayer.h"

using namespace rzresource::stamina_recover;

void StaminaRecoverScene::initAppearance() {
    setBackground();
    setSceneTitleWithBackButton(STAMINA_RECOVER, true);
    setInformationBarText(CAN_STAMINA_RECOVER_1.get() + std::string(CAN_STAMINA_RECOVER_2.get()));
    setCommonMenu(HEADER_NORMAL);
    getCommonMenu()->getFooter().setSection(FOOTER_MENU_GASHA);
    startFade();
    m_isBackKeyEnabled = true;
    const auto over = [this] { leave(); };
    // Added after the menu is set up. Both callbacks are the same, so either one closes the
    // screen.
    popups().add(StaminaRecoverMagicStoneLayer::create(*this, {over, over}));
}

void StaminaRecoverScene::backButtonPressed() {
    SoundManager::playTapSE();
    leave();
}

void StaminaRecoverScene::leave() {
    topScene(BarLook::gachas().createBar());
}
