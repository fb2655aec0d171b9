/*
 * Leads from a question to a purchase or to the shop. After a yes, choose() looks at the jewels:
 * with some it calls buy, without it asks about the shop, and the shop gets askAgain to go on with
 * later.
 */
#include "scenes/arena/JewelOffer.h"

#include "data/user/UserDataManager.h"
#include "ui/popup/Popup.h"
#include "ui/popup/UtilityForPopup.h"
#include "ui/scene/RZNormalScene.h"
#include "ui/scene/ScreenEntries.h"

namespace {

void ask(RZNormalScene& screen, const std::vector<std::string>& lines, std::function<void()> yes) {
    const auto no = screen.popups().closing();
    screen.popups().show(
        UtilityForPopup::createLabelOnlyConfirmPopup(
            "", lines, screen.popups().closing(std::move(yes)), no, ScreenPopups::BUTTON_PRIORITY),
        no);
}

}  // namespace

void JewelOffer::show(RZNormalScene& screen) const {
    if (isNeeded()) {
        // The offer is copied, because the answer comes after show() has returned.
        ask(screen, question, [offer = *this, &screen] { offer.choose(screen); });
    }
}

void JewelOffer::choose(RZNormalScene& screen) const {
    // Asked a second time, since the need may have passed while the popup was open.
    if (!isNeeded()) {
        return;
    }
    if (UserDataManager::getInstance().createUserData().getMagicStone() > 0) {
        buy();
        return;
    }
    const auto go = [again = askAgain, &screen] {
        if (RZSceneBase* const shop = ScreenEntries::jewelShop.create(again)) {
            screen.pushScene(shop);
        }
    };
    // Without a label for the shop button the plain confirmation is used.
    toShop.empty() ? ask(screen, withoutJewels, go) : askInWords(screen, go);
}

void JewelOffer::askInWords(RZNormalScene& screen, std::function<void()> go) const {
    std::string words;
    for (const std::string& line : withoutJewels) {
        // The break goes before each line but the first, so none is left at the end.
        words += (words.empty() ? "" : "\n") + line;
    }
    screen.popups().show(
        {.rows = {words},
         .buttons = {{toShop, std::move(go)}, {.label = notToShop, .isBack = true}}});
}
