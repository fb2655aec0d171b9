/*
 * Leads the player from the question to buying or to the shop, and checks isNeeded anew at each
 * step.
 */
#include "scenes/arena/ChallengeOffer.h"

#include "data/user/UserDataManager.h"
#include "ui/popup/Popup.h"
#include "ui/scene/RZNormalScene.h"
#include "ui/scene/ScreenEntries.h"

namespace {

std::string join(const std::vector<std::string>& lines) {
    std::string text;
    for (const std::string& line : lines) {
        // Breaks go between lines only: "a" and "b" become "a\nb".
        text += (text.empty() ? "" : "\n") + line;
    }
    return text;
}

}  // namespace

void ChallengeOffer::show(RZNormalScene& screen) const {
    if (isNeeded()) {
        // The popup outlives this call and perhaps the offer, so it keeps a copy. The screen is
        // held by reference and must still be there at the tap.
        const auto choose = [offer = *this, &screen] { offer.choose(screen); };
        screen.popups().show(
            {.rows = {join(question)}, .buttons = {Popup::yes(choose), Popup::no()}});
    }
}

void ChallengeOffer::choose(RZNormalScene& screen) const {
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
    PopupButton yes = Popup::yes(go);
    PopupButton no = Popup::no();
    // toShop decides for both labels, so notToShop has to be set along with it.
    if (!toShop.empty()) {
        yes.label = toShop;
        no.label = notToShop;
    }
    screen.popups().show({.rows = {join(withoutJewels)}, .buttons = {yes, no}});
}
