/*
 * Builds the popup that explains one gacha, and names beforehand the characters whose pictures its
 * banner needs. Both entry points look for the notice through findNotice, so the ids given out
 * first belong to the banner that show() builds later. A gacha without a notice falls back on its
 * own description, in a window of fixed size with a picture for a title. Nothing is kept between
 * calls; each one searches the notices again.
 */
#include "scenes/gacha/GashaInformation.h"

#include <algorithm>

#include "data/gacha/GashaProbabilityUpdateManager.h"
#include "data/gacha/OfferedGasha.h"
#include "db/models/Rows.h"
#include "db/models/user/AppInformationModel.h"
#include "db/models/user/ComposedBanner.h"
#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "framework/json/JsonText.h"
#include "text/bar.h"
#include "ui/layout/bar.h"
#include "ui/news/RZApplicationInformationWindow.h"
#include "ui/scene/RZNormalScene.h"
#include "ui/util/TimeText.h"
#include "ui/util/UtilityForLayout.h"

namespace {

// None when no notice is about the gacha.
std::optional<AppInformationModel> findNotice(const OfferedGasha& gasha) {
    // Friend gachas leave before the search, so they show their own description even if a notice
    // lists their id.
    if (gasha.type == GashaType::Friends) {
        return std::nullopt;
    }
    for (const AppInformationModel& notice : findRows<AppInformationModel>().all()) {
        // Festivals and other gachas have separate id lists in a notice, so an equal number in the
        // wrong list is no match.
        const auto ids = rizud::alt_json::readIds(gasha.isFestival()
                                                      ? notice.displayGreatFeastGashaIdsJson.value()
                                                      : notice.displayGashaIdsJson.value());
        // The first notice that lists the id wins; later ones are not looked at.
        if (std::ranges::count(ids, gasha.id()) > 0) {
            return notice;
        }
    }
    return std::nullopt;
}

std::string describeRates(const OfferedGasha& gasha) {
    // The later of the two moments counts: a start at 1000 and a change at 5000 give 5000, while a
    // change at 0 gives 1000.
    const int64_t changed =
        GashaProbabilityUpdateManager::getInstance().getStartTimeOfGashaProbability(gasha.id());
    const std::string time =
        UtilityForDateTime::secondToTimeStr(std::max(gasha.gasha.startAt->timeStamp(), changed),
                                            rzresource::bar::GASHA_RATE_CHANGE_DESCRIPTION);
    return formatText(rzresource::bar::GASHA_RATE_BUTTON.get(), time.c_str());
}

}  // namespace

std::vector<int64_t> GashaInformation::getCharacters(const OfferedGasha& gasha) {
    // The ids pass through a set, so they come out ascending and without duplicates; no notice
    // gives an empty list.
    const auto notice = findNotice(gasha);
    const auto ids = notice ? getBannerCharacters({*notice}) : std::set<int64_t>();
    return {ids.begin(), ids.end()};
}

void GashaInformation::show(RZNormalScene& screen, const OfferedGasha& gasha) {
    using Window = RZApplicationInformationWindow;
    const auto notice = findNotice(gasha);
    std::string text = notice ? notice->description.value() : gasha.gasha.description.value();
    // This comes before the test for empty text, so only friend gachas and festivals can still end
    // up with nothing to show.
    if (gasha.type != GashaType::Friends && !gasha.isFestival()) {
        text += "\n\n" + describeRates(gasha);
    }
    if (text.empty() || screen.isBusy()) {
        return;
    }
    constexpr engine::Size kSize{280, 480};
    // The button and the popup itself share this one way of closing.
    const auto close = screen.popups().closing();
    Window* const window =
        Window::create(screen, notice ? Window::LIST_SIZE : kSize, ScreenPopups::BUTTON_PRIORITY);
    window->setGashaId(gasha.id());
    window->addHeight(RZPopupWindow::MARGIN);
    window->addYesButton(close);
    window->addHeight(RZPopupWindow::MARGIN);
    if (notice) {
        // As the news show it.
        window->addNoticeText(
            text, notice->autoCreateBannerInfo->empty() ? nullptr : Window::createBanner(*notice));
        window->addTitle(notice->title);
    } else {
        window->addNoticeText(text, nullptr, 180);
        window->addItem(
            UtilityForLayout::safeCreateForCCSprite(rzlayout::bar::GASHA_INFO_TITLE.getFilename()));
    }
    // Called after the last piece has been added, so that the height takes in all of them.
    window->resizeHeight();
    screen.popups().show(window, close);
}
