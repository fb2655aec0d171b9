#include "scenes/character/FullBoxScene.h"

#include "data/user/UserDataManager.h"
#include "db/models/RZAppConfig.h"
#include "db/models/user/ShownFlags.h"
#include "framework/core/TextFormat.h"
#include "scenes/character/LargerBoxScene.h"
#include "sound/SoundManager.h"
#include "text/chara_box_max.h"
#include "ui/frame/RZCommonMenu.h"
#include "ui/scene/ScreenEntries.h"
#include "ui/scene/WaysOut.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/widgets/RZPopupWindow.h"

namespace text = rzresource::chara_box_max;

namespace {

enum Way { WAY_DRAW, WAY_ENLARGE, WAY_GROWTH, WAY_SALE, WAY_EXCHANGE };

}  // namespace

void FullBoxScene::initAppearance() {
    setBackground();
    setCommonMenu(HEADER_NORMAL);
    const UserDataObject user = UserDataManager::getInstance().createUserData();
    const int over = user.getOverCapacity();
    const int allowance = user.getAllowableMaxCharacterNumUpperLimit();
    const bool mayDraw = m_full.draw && over < allowance;

    using Buttons = std::vector<RZPopupWindow::ButtonInfo>;
    constexpr auto kSmall = RZCommonButton::BUTTON_SMALL;
    Buttons upper;
    Buttons lower;
    if (mayDraw) {
        upper.push_back({.label = text::DRAW, .tag = WAY_DRAW});
    }
    const bool hasExchange = RZAppConfig::getInstance().enablePrizeExchange;
    if (hasExchange) {
        upper.push_back({.label = text::EXPAND, .tag = WAY_ENLARGE});
    } else {
        lower.push_back({.label = text::EXPAND, .tag = WAY_ENLARGE, .sizeType = kSmall});
    }
    lower.push_back({.label = text::REINFORCE, .tag = WAY_GROWTH, .sizeType = kSmall});
    lower.push_back({.label = text::SELL, .tag = WAY_SALE, .sizeType = kSmall});
    if (hasExchange) {
        lower.push_back({.label = text::EXCHANGE, .tag = WAY_EXCHANGE, .sizeType = kSmall});
    }

    RZPopupWindow* popup = RZPopupWindow::createMessagePopup(TouchPriority::LIST);
    for (const Buttons& row : {lower, upper}) {
        std::vector<RZCommonButton*> buttons;
        for (const auto& info : row) {
            buttons.push_back(RZPopupWindow::createButton(info, [this](engine::MenuItem* item) {
                SoundManager::playTapSE();
                choose(item->getTag());
            }));
        }
        if (!buttons.empty()) {
            popup->addButtonRow(buttons, 5);
            popup->addHeight(12);
        }
    }
    if (mayDraw) {
        popup->addTextArea(formatText(text::GASHA_ALLOWABLE.get(), allowance));
    }
    popup->addHeight(8);
    popup->addTextArea(text::LINE_6);
    popup->addTextArea(text::LINE_5);
    popup->addHeight(8);
    if (!mayDraw && !m_full.blocked.empty()) {
        popup->addLabel(m_full.blocked);
        popup->addLabel(text::LINE_3);
    }
    if (over > 0) {
        popup->addHeight(RZPopupWindow::MARGIN);
        popup->addColorLabel(formatText(text::LINE_2.get(), over));
    }
    popup->addHeight(8);
    popup->addTitle(text::LINE_1);
    popup->resizeHeight();
    popup->setPosition(UtilityForKorvel::getGameWindowCenter());
    getBaseLayer()->addChild(popup);
    startFade();
    m_isBackKeyEnabled = true;
}

void FullBoxScene::choose(int way) {
    switch (way) {
    case WAY_DRAW: replaceScene(m_full.draw()); break;
    case WAY_ENLARGE: replaceScene(new LargerBoxScene(m_full.comeBack)); break;
    case WAY_GROWTH: WaysOut::leave(*this, WayOut::Reinforcement); break;
    case WAY_SALE: WaysOut::leave(*this, WayOut::CharacterSale); break;
    default:
        // Who knows the exchange goes straight to where characters are taken.
        if (ShownFlags::isShowedItemExchangeHelp()) {
            replaceScene(ScreenEntries::characterTrade.create());
        } else {
            WaysOut::leave(*this, WayOut::ItemExchange);
        }
        break;
    }
}
