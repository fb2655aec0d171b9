/*
 * Holds one constant table of functions and settings for each kind of bar, so that callers can
 * work with any bar without asking which it is. A caller takes a table by name or through of, has
 * sync finish first, and then uses getGashas and create. Settings that a table leaves out keep the
 * defaults of BarLook. The tables are static, so references to them stay valid, and their
 * functions are plain pointers, so a lambda among them can't capture anything.
 */
#include "scenes/gacha/BarLook.h"

#include "data/festival/FestivalGacha.h"
#include "data/gacha/LimitedGashaMedalDataManager.h"
#include "data/gacha/UserGashaCoinManager.h"
#include "scenes/gacha/SelectableBarScene.h"
#include "text/great_feast_stocklist.h"
#include "ui/popup/Popup.h"
#include "ui/scene/LastPlace.h"

namespace {

void syncCoinsAndMedals(RZHttpAgent& agent, AsyncCallback done) {
    const auto syncMedals = [done = std::move(done)](RZHttpAgent& same, ASYNC_RESULT result) {
        auto& medals = LimitedGashaMedalDataManager::getInstance();
        // The medals are asked for only when the coins arrived and the number of medals has
        // changed. Otherwise done gets the result of the coins, so a failure there reaches the
        // caller.
        if (result == ASYNC_RESULT_SUCCESS && medals.hasUserMedalNumChangedFromLastSync()) {
            medals.syncUserLimitedGashaMedalAvailable(same, done);
        } else {
            done(same, result);
        }
    };
    UserGashaCoinManager::getInstance().syncUserGashaCoinData(agent, syncMedals);
}

void syncFestival(RZHttpAgent& agent, AsyncCallback done) {
    FestivalGacha::getInstance().sync(agent, std::move(done));
}

std::vector<OfferedGasha> getFestivals(int64_t now) {
    // The list holds one gacha at most, and is empty when nothing is offered at that time.
    auto offer = FestivalGacha::getInstance().getOffer(now);
    return offer ? std::vector{std::move(*offer)} : std::vector<OfferedGasha>();
}

void goBackToLastPlace(RZSceneBase& bar) {
    bar.topScene(LastPlace::create());
}

void goToCoop(RZSceneBase& bar) {
    // Nobody is kept at a festival that has ended.
    if (!WaysOut::leave(bar, WayOut::CoopTop)) {
        bar.goHome();
    }
}

// This scene is handed its look, while those made by createOther take only isOpening.
RZSceneBase* createGachaBar(bool isOpening) {
    return new SelectableBarScene(BarLook::gachas(), isOpening);
}

// Each Bar yields a function of its own with the signature that BarLook::create needs.
template <class Bar>
RZSceneBase* createOther(bool isOpening) {
    return new Bar(isOpening);
}

}  // namespace

const BarLook& BarLook::gachas() {
    static constexpr BarLook look{.sync = syncCoinsAndMedals,
                                  .getGashas = GashaOffers::getAll,
                                  .hasShop = true,
                                  .hasNotices = true,
                                  .hasDetails = true,
                                  .goBack = goBackToLastPlace,
                                  .create = createGachaBar};
    return look;
}

const BarLook& BarLook::beginners() {
    static constexpr BarLook look{.sync = syncCoinsAndMedals,
                                  .getGashas = GashaOffers::getForBeginners,
                                  .goBack = [](RZSceneBase& bar) { bar.goHome(); },
                                  .create = createOther<BeginnerFreeGashaBarScene>};
    return look;
}

const BarLook& BarLook::festival() {
    static constexpr BarLook look{.sync = syncFestival,
                                  .getGashas = getFestivals,
                                  .header = HEADER_NORMAL,
                                  .music = "coop_adventures_zandor.awb",
                                  .hasDetails = true,
                                  .hasHelp = true,
                                  .goBack = goToCoop,
                                  .create = createOther<GreatFeastsZandorBarScene>};
    return look;
}

void BarLook::tellFestivalEnd(RZNormalScene& screen) {
    namespace text = rzresource::great_feast_stocklist;
    // The button's action holds a reference to screen, so screen has to live as long as the popup.
    screen.popups().show({.rows = {text::MESSAGE_POPUP_CLOSE_GREAT_FES},
                          .buttons = {{text::MESSAGE_POPUP_SHORTAGE_STONE_YES_BTN_TEXT,
                                       [&screen] { festival().goBack(screen); }}}});
}

const BarLook& BarLook::of(const OfferedGasha& gasha) {
    // The festival is asked about first, so it wins whatever type its gacha carries.
    return gasha.isFestival()                  ? festival()
           : gasha.type == GashaType::Beginner ? beginners()
                                               : gachas();
}
