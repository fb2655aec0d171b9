/*
 * Shows a popup to a player whose box is full and turns his choice into a change of scene.
 * initAppearance first works out whether he may draw all the same, then sorts the ways out into
 * two rows of buttons and adds the lines of text that fit his case.
 */
#include "scenes/character/FullBoxScene.h"

#include "data/user/UserDataManager.h"
#include "db/models/RZAppConfig.h"
#include "db/models/user/ShownFlags.h"
#include "framework/core/TextFormat.h"
#include "scenes/character/LargerBoxScene.h"
#include "text/chara_box_max.h"
#include "ui/frame/RZCommonMenu.h"
#include "ui/popup/Popup.h"
#include "ui/scene/ScreenEntries.h"
#include "ui/scene/WaysOut.h"

namespace text = rzresource::chara_box_max;

void FullBoxScene::initAppearance() {
    setBackground();
    setCommonMenu(HEADER_NORMAL);
    const UserDataObject user = UserDataManager::getInstance().createUserData();
    const int over = user.getOverCapacity();
    const int allowance = user.getAllowableMaxCharacterNumUpperLimit();
    // An empty draw function ends the check here, and the button that would call it is then not
    // added.
    const bool mayDraw = m_full.draw && BoxRules::nextDraw.allows(user);

    using Buttons = std::vector<PopupButton>;
    constexpr auto kSmall = RZCommonButton::BUTTON_SMALL;
    const auto lead = [this](WayOut way) { return [this, way] { WaysOut::leave(*this, way); }; };
    Buttons upper;
    Buttons lower{{.label = text::REINFORCE, .then = lead(WayOut::Reinforcement), .size = kSmall},
                  {.label = text::SELL, .then = lead(WayOut::CharacterSale), .size = kSmall}};
    if (mayDraw) {
        upper.push_back({text::DRAW, [this] { replaceScene(m_full.draw()); }});
    }
    PopupButton enlarge{text::EXPAND,
                        [this] { replaceScene(new LargerBoxScene(m_full.comeBack)); }};
    // The lower row gets three small buttons in both cases: reinforce, sell and exchange, or
    // expand, reinforce and sell. The upper row stays empty if the exchange is off and he may not
    // draw.
    if (RZAppConfig::getInstance().enablePrizeExchange) {
        upper.push_back(enlarge);
        lower.push_back({.label = text::EXCHANGE, .then = [this] { exchange(); }, .size = kSmall});
    } else {
        enlarge.size = kSmall;
        lower.insert(lower.begin(), enlarge);
    }

    Popup popup{.title = text::LINE_1, .rows = {8}, .buttons = lower};
    if (over > 0) {
        popup.add({formatText(text::LINE_2.get(), over)});
    }
    // The reason is given just where the draw is refused and the rule has a line for it.
    if (!mayDraw && m_full.rule.line) {
        popup.add({lines({text::LINE_3, *m_full.rule.line}), 8});
    }
    popup.add({lines({text::LINE_5, text::LINE_6})});
    if (mayDraw) {
        popup.add({8, formatText(text::GASHA_ALLOWABLE.get(), allowance), 12});
    }
    popup.add({PopupRow::buttons(upper), 12});
    getBaseLayer()->addChild(popup.create(TouchPriority::LIST));
    startFade();
    m_isBackKeyEnabled = true;
}

// A player who knows the exchange goes straight to where it takes characters.
void FullBoxScene::exchange() {
    if (ShownFlags::isShowedItemExchangeHelp()) {
        replaceScene(ScreenEntries::characterTrade.create());
    } else {
        WaysOut::leave(*this, WayOut::ItemExchange);
    }
}
