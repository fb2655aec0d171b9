/*
 * Opens the trail's popups for help, boosted characters and boss rewards, and lays films over the
 * screen. What comes next is handed in as a callback: showFilmWithButton() and showFilmUntilTap()
 * call it at once when their film cannot be made, so the caller goes on either way. TapFilm is the
 * layer behind the latter and decides when a tap counts.
 */
#include "scenes/trail/TrailHelp.h"

#include <algorithm>
#include <iterator>

#include "data/character/EventCharacterBoosts.h"
#include "data/trail/TrailTop.h"
#include "framework/core/TextFormat.h"
#include "sound/SoundManager.h"
#include "text/trail_boost_character_popup.h"
#include "text/trail_top.h"
#include "ui/character/BoostCard.h"
#include "ui/popup/HelpTopics.h"
#include "ui/popup/Popup.h"
#include "ui/reward/ResultFilm.h"
#include "ui/reward/RewardTables.h"
#include "ui/scene/BackKeyExecuteStatus.h"
#include "ui/scene/RZNormalScene.h"
#include "ui/util/InfoColumn.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/widgets/RZMenuItemSprite.h"

namespace text = rzresource::trail_top;

namespace {

// Topic and page count from 1.
std::string nameOfPage(int topic, int page) {
    return formatText(text::HELP_MESSAGE_FORMAT.get(), topic, page);
}

// Holds a film until a tap or the back key, which count only from the mark "button_on" or the end
// of the film on.
class TapFilm final : public RZTouchStopLayer {
public:
    bool init(RZSSPlayer* film, std::function<void()> done) {
        if (!RZTouchStopLayer::init()) {
            return false;
        }
        m_done = std::move(done);
        setTouchPriority(TouchPriority::POPUP);
        film->setPosition(UtilityForKorvel::getGameWindowCenter());
        addChild(film);
        // Set at the mark as well as at the end, so a film without the mark can be closed too.
        const auto finish = [this](engine::Node*) { m_canEnd = true; };
        film->setCallbackWithTag("button_on", finish);
        playToEnd(film, finish);
        return true;
    }
    using RZTouchStopLayer::init;

    void ccTouchEnded(engine::Touch*) override { end(); }
    void keyBackClicked() override {
        // The key is reported as done even when end() still refuses it.
        BackKeyExecuteStatus::instance()->setIsDone(true);
        end();
    }

private:
    void end() {
        // m_done is empty after the first success, so a second tap does nothing.
        if (m_canEnd && m_done) {
            SoundManager::playTapSE();
            // Moved to a local first: removeFromParent() can destroy this layer, and nothing of it
            // is used after that.
            const auto done = std::exchange(m_done, {});
            removeFromParent();
            done();
        }
    }

    std::function<void()> m_done;
    bool m_canEnd = false;
};

}  // namespace

void showTrailHelp(RZNormalScene& screen) {
    // Each title with its number of pages, in the order of the topic numbers that name the
    // pictures.
    const std::pair<const rzresource::StringResource&, int> topics[]{{text::HELP_MESSAGE_1, 2},
                                                                     {text::HELP_MESSAGE_2, 1},
                                                                     {text::HELP_MESSAGE_3, 8},
                                                                     {text::HELP_MESSAGE_4, 2},
                                                                     {text::HELP_MESSAGE_5, 1}};
    std::vector<HelpTopic> help;
    for (const auto& [title, count] : topics) {
        HelpTopic topic{.title = title};
        for (int page = 1; page <= count; ++page) {
            // help holds the topics finished so far, so its size plus 1 is the number of this one:
            // the third topic gets the pages (3, 1) to (3, 8).
            topic.pictures.push_back(nameOfPage(static_cast<int>(help.size()) + 1, page));
        }
        help.push_back(std::move(topic));
    }
    showHelpTopics(screen, text::HELP_TITLE, help);
}

void showTrailIntroduction(RZNormalScene& screen, const std::function<void()>& closed) {
    // Both pages of topic 1, then the first of topics 3 and 4.
    showHelpPictures(
        screen, {nameOfPage(1, 1), nameOfPage(1, 2), nameOfPage(3, 1), nameOfPage(4, 1)}, closed);
}

void showTrailFriends(RZNormalScene& screen, bool isOnlyOnGrids,
                      const std::function<void()>& closed) {
    using namespace rzresource::trail_boost_character_popup;
    InfoColumn column(RZPopupWindow::DEFAULT_WIDTH - 20);
    for (const auto& boost : EventCharacterBoosts::getTrailBoosts()) {
        if (isOnlyOnGrids && !boost.hasTrailEffects) {
            continue;
        }
        std::vector<int64_t> ids = boost.characterIds;
        // Adds the library's characters that are not in the list yet. The test looks at the list
        // as it grows, so {1, 2} with {2, 3, 3} becomes {1, 2, 3}.
        std::ranges::copy_if(boost.libraryCharacterIds, std::back_inserter(ids),
                             [&](int64_t id) { return std::ranges::find(ids, id) == ids.end(); });
        column.addNode(createBoostCard({.description = boost.description,
                                        .characterIds = ids,
                                        .frame = "trail_info_chara_bg"}));
    }
    constexpr float kHighest = 290;
    screen.popups().show({.title = isOnlyOnGrids ? BONUS_BOOST_CHARACTER_LIST_TITLE_STR
                                                 : DEFAULT_BOOST_CHARACTER_LIST_TITLE_STR,
                          .rows = {PopupRow::scrolled(column.build(), kHighest)},
                          .buttons = {Popup::close(closed)}});
}

void showBossRewards(RZNormalScene& screen, int beatenLevel) {
    constexpr engine::Size kList{260, 300};
    const int64_t event = TrailTop::getInstance().getEventId();
    engine::Node* const list = engine::Node::create();
    // The node is as large as the list, which is placed in it from its corner {0, 0}.
    list->setContentSize(kList);
    list->addChild(RewardGroupList::create({.ground = "trail_base_reward_list.png",
                                            .size = {260, 81},
                                            .icon = 43,
                                            .step = 51,
                                            .count = RewardCount::Digits,
                                            .more = "trail_btn_detail_reward.png",
                                            .reached = "trail_badge_reward_complete.png",
                                            .reachedReplacesCondition = true,
                                            .touchPriority = ScreenPopups::BUTTON_PRIORITY},
                                           RewardTables::trail(event, beatenLevel),
                                           {0, 0, kList.width, kList.height}, screen.popups()));
    screen.popups().show({.title = text::DEFEAT_REWARD_LIST_TITLE,
                          .rows = {RZPopupWindow::MARGIN, list},
                          .buttons = {Popup::close()}});
}

void showFilmWithButton(RZNormalScene& screen, const std::string& film,
                        const std::function<void()>& closed) {
    RZMenuItemSprite* const button =
        RZMenuItemSprite::createWithFileName("zurovez_eraro_season_btn_close.png");
    if (button) {
        button->enableTapAnimation();
        button->setPosition({160, 52});
    }
    if (auto* const layer =
            ResultFilm::create({.file = film, .place = {160, 254}, .button = button}, closed)) {
        screen.addLayerAboveAllFront(layer);
    } else {
        // Without a layer nobody else would call this, and the caller would wait forever.
        closed();
    }
}

void showFilmUntilTap(RZNormalScene& screen, const std::string& film,
                      const std::function<void()>& closed) {
    if (RZSSPlayer* const player = RZSSPlayer::create(film, 1)) {
        screen.addLayerAboveAllFront(engine::make<TapFilm>(player, closed));
    } else {
        closed();
    }
}

void leaveByFilm(RZNormalScene& screen, const std::function<void()>& go) {
    RZSSPlayer* const film = RZSSPlayer::create("common_transition_out.ssd", 1);
    if (film) {
        // Carries the film and keeps touches from the screen below while it is being left.
        RZTouchStopLayer* const cover = RZTouchStopLayer::createTouchStopLayer();
        cover->addChild(film);
        screen.addLayerAboveAllFront(cover);
    }
    // go is copied, as the caller's reference may be gone when the film ends.
    playToEnd(film, [go](engine::Node*) { go(); });
}
