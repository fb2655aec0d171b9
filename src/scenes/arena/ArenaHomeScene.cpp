/*
 * Brings up the arena's home in stages: the data is fetched, the season's pictures are loaded,
 * then show() builds the news, the layer and the lessons. From there the layer's ready callback
 * starts the welcome, the welcome starts the news, and the end of the news calls letGo(), which
 * begins a lesson or leads on to the goal. Button presses end in press(), and the ways to fights
 * pass the checks of season, rivals and box before a scene opens. On the way back from another
 * scene, callbackFromPopScene() refreshes what may have changed there.
 */
#include "scenes/arena/ArenaHomeScene.h"

#include <utility>

#include "data/arena/ArenaChange.h"
#include "data/arena/ArenaFightRecord.h"
#include "data/arena/ArenaLessons.h"
#include "data/arena/ArenaPlayer.h"
#include "data/arena/ArenaSeason.h"
#include "data/arena/FightKind.h"
#include "data/arena/Settlement.h"
#include "data/deck/ArenaDecks.h"
#include "data/user/UserDataManager.h"
#include "db/models/master/arena/MstZurovezEraroModel.h"
#include "framework/core/TextFormat.h"
#include "framework/platform/AppBridge.h"
#include "scenes/arena/ArenaCrews.h"
#include "scenes/arena/ChallengeOffer.h"
#include "scenes/arena/FightStartScene.h"
#include "scenes/arena/FirstArenaCrewsScene.h"
#include "scenes/arena/GradePopup.h"
#include "scenes/arena/OpponentsScene.h"
#include "scenes/arena/RewardOverview.h"
#include "scenes/deck/CrewEditor.h"
#include "scenes/ranking/Rankings.h"
#include "scenes/shop/ExchangeStoreScene.h"
#include "sound/SoundManager.h"
#include "text/common.h"
#include "text/zurovez_eraro_top.h"
#include "ui/arena/ArenaPeriod.h"
#include "ui/character/CharacterVisit.h"
#include "ui/download/ResourceUpdateLayer.h"
#include "ui/popup/HelpTopics.h"
#include "ui/scene/AskServer.h"
#include "ui/scene/FullBox.h"
#include "ui/scene/LastPlace.h"
#include "ui/scene/NewsFirst.h"
#include "ui/scene/ScreenEntries.h"

namespace text = rzresource::zurovez_eraro_top;

ArenaHomeScene::~ArenaHomeScene() = default;

void ArenaHomeScene::initAppearance() {
    open(FOOTER_MENU_ARENA);
    const auto fight = ArenaFightRecord::load();
    // Only a kept fight whose kind belongs to this home holds the fetches back. Without a fight,
    // or with one of another home, they begin at once.
    const bool isOurs = fight && FightKind::of(fight->getType()).home == ArenaHome::Arena;
    // To go on with a kept fight costs nothing; the settlement would count it as lost.
    isOurs ? whenNoFightWaits(*this, [this] { fetchAll(); }) : fetchAll();
}

void ArenaHomeScene::fetchAll() {
    fetch(
        {&ArenaLessons::arrive,
         [](RZHttpAgent& agent, AsyncCallback done) {
             // The settlement also needs to know the home, so a lambda fits it to the agent and
             // callback that each entry of the list takes.
             Settlement::settle(ArenaHome::Arena, agent, std::move(done));
         },
         &ArenaPlayer::fetch,
         [](RZHttpAgent& agent, AsyncCallback done) { ArenaChange::sync(agent, std::move(done)); },
         &ArenaDecks::fetchIfUnknown},
        [this] { loadPictures(); });
}

// Without a season the list of ids stays empty, but the loading is still asked for, because its
// callback is the only way to show(). Returning early here would leave the screen without a layer.
void ArenaHomeScene::loadPictures() {
    std::vector<int64_t> ids;
    if (const auto season = ArenaSeason::getInstance().getSeason()) {
        for (const int64_t id : {season->topScreenDisplayCharacterId.value(),
                                 season->challengeRewardButtonCharacterId.value()}) {
            // Zero, negative ids and NO_CHARACTER stand for no picture. With 0 for the top and
            // 1200 for the reward button, only 1200 is loaded.
            if (id > 0 && id != ArenaSeason::NO_CHARACTER) {
                ids.push_back(id);
            }
        }
    }
    loadResources(this, m_pictures, RESOURCE_CHARACTERS, ids, {this, &ArenaHomeScene::show});
}

// ---- the screen ----

void ArenaHomeScene::show() {
    // The remembered home has no goal, so coming back to it later doesn't lead the player on to
    // fights again.
    LastPlace::set([]() -> RZSceneBase* { return new ArenaHomeScene; });
    const auto stage = ArenaSeason::getInstance().getStage();
    if (stage) {
        SoundManager::fadeOutAndPlayBGM(stage->bgmFileName);
    }
    // The news must exist before the layer, whose creation asks hasAny(), and before
    // updateTickets(). Its listeners use m_layer and m_lessons, which are still empty at this
    // point, so they may run only once start() has been called through the layer's ready callback.
    m_news = std::make_unique<ArenaAnnouncements>(
        *this, ArenaAnnouncements::Listener{.ticketsChanged = [this] { updateTickets(); },
                                            .gradeChanged = [this] { m_layer->updateGrade(); },
                                            .editDefence = [this] { editCrews(true); },
                                            .ended = [this] { letGo(); },
                                            .failed = [this] { goHome(); }});
    // The ready callback uses m_lessons, which is made further down, so the layer must not call it
    // while it is being created. The last argument is true only with a goal and no news:
    // Goal::Rivals with news waiting gives false.
    m_layer = ArenaHomeLayer::create(
        {.press = [this](Button button) { whenFree([=, this] { press(button); })(); },
         .ready = [this] { m_lessons->welcome([this] { m_news->start(); }); }},
        m_goal != Goal::None && !m_news->hasAny());
    getBaseLayer()->addChild(m_layer);
    // The lessons keep a reference to the layer, so they can only be made after it. Their ways to
    // fights go through goToFights() and so meet the same checks as the buttons.
    m_lessons = std::make_unique<ArenaHomeLessons>(
        *this, *m_layer,
        ArenaHomeLessons::Ways{.fightComputers = [this] { goToFights(false); },
                               .fightRivals = [this] { goToFights(true); },
                               .editCrews = [this] { pushScene(new FirstArenaCrewsScene); }});
    updateTickets();
}

// The number comes from the news and not from ArenaPlayer, so both m_news and m_layer must exist.
void ArenaHomeScene::updateTickets() {
    m_layer->setTickets(m_news->getTicketsToShow());
}

void ArenaHomeScene::letGo() {
    EventHome::letGo();
    // A lesson goes before the goal: only when teach() finds none due is the player led on. For
    // ArenaRivalsScene that means goToFights(true), for ArenaComputersScene goToFights(false).
    if (!m_lessons->teach() && m_goal != Goal::None) {
        goToFights(m_goal == Goal::Rivals);
    }
}

void ArenaHomeScene::callbackFromPopScene() {
    // His crews are saved by now, so nothing is lost if the season has ended.
    if (std::exchange(m_isEditing, false) && !checkArenaPeriod(*this, ArenaPeriod::Season)) {
        return;
    }
    // There is no layer until the pictures are loaded. A return before that has nothing to
    // refresh, and show() will set everything anyway.
    if (m_layer) {
        updateTickets();
        m_layer->updateStanding();
        m_news->resume();
    }
}

// ---- its buttons ----

void ArenaHomeScene::press(Button button) {
    // Paired buttons share a branch, and the comparison yields the flag: AttackCrews calls
    // editCrews(false), DefenceCrews editCrews(true).
    switch (button) {
    case Button::AttackCrews:
    case Button::DefenceCrews: editCrews(button == Button::DefenceCrews); break;
    case Button::Rivals:
    case Button::Computers: goToFights(button == Button::Rivals); break;
    case Button::Character: showCharacter(); break;
    case Button::Logo: showSite(); break;
    case Button::Help: showHelp(); break;
    case Button::Grades: showGrades(*this); break;
    case Button::Shop: pushScene(new ExchangeStoreScene(StoreLook::ARENA)); break;
    case Button::Rule:
        pushScene(ScreenEntries::arenaNews.create({.isAtRules = true, .leadsToArena = false}));
        break;
    case Button::Ranking: pushScene(new RankingOf<Rankings::arena>); break;
    case Button::Rewards: showRewards(); break;
    }
}

void ArenaHomeScene::editCrews(bool isDefence) {
    if (checkArenaPeriod(*this, ArenaPeriod::Season)) {
        const ArenaKind kind = isDefence ? ArenaKind::Defence : ArenaKind::Attack;
        // Set only when the editor really opens, as callbackFromPopScene() takes it as the sign
        // that crews were edited. The editor gets a pointer to the kind, so what
        // ArenaCrews::kind() returns has to outlive it.
        m_isEditing = true;
        pushScene(new CrewEditor({.kind = &ArenaCrews::kind(kind)}));
    }
}

void ArenaHomeScene::goToFights(bool isAgainstRivals) {
    // The right to fight rivals matters only against rivals; computers need just the season. The
    // box is looked at last, and openFights() runs only if it allows.
    if (!checkArenaPeriod(*this, ArenaPeriod::Season) ||
        (isAgainstRivals && !ArenaPlayer::getInstance().canFightRivals())) {
        return;
    }
    whenBoxAllows(
        *this, {text::CHARACTER_MAX_TITLE, text::CHARACTER_MAX_LINE_1, text::CHARACTER_MAX_LINE_2},
        {BoxRules::arena, [] { return new ArenaHomeScene; }},
        [this, isAgainstRivals] { openFights(isAgainstRivals); });
}

void ArenaHomeScene::openFights(bool isAgainstRivals) {
    // Only fights against rivals use up battles. With 0 left a rival's fight turns into the offer,
    // while computers can still be chosen.
    if (isAgainstRivals && ArenaPlayer::getInstance().getBattlesLeft() == 0) {
        offerBattles();
    } else {
        pushScene(new OpponentsScene(isAgainstRivals ? FightType::Rival : FightType::Computer));
    }
}

// ---- battles for a jewel ----

void ArenaHomeScene::offerBattles() {
    // Captures nothing and reads the player anew at each call, so it answers for the moment of
    // asking and not for the moment the offer was built.
    const auto isNeeded = [] {
        const ArenaPlayer& player = ArenaPlayer::getInstance();
        return player.canFightRivals() && player.getBattlesLeft() == 0;
    };
    ChallengeOffer{.isNeeded = isNeeded,
                   .question = {text::RECOVER_STAMINA_LINE_1, text::RECOVER_STAMINA_LINE_2, "",
                                text::RECOVER_STAMINA_LINE_3, text::RECOVER_STAMINA_LINE_4},
                   .withoutJewels = {text::MOVE_SHOP_LINE_1, text::MOVE_SHOP_LINE_2},
                   .toShop = text::BUY,
                   .notToShop = text::CANCEL,
                   .buy = [this] { buyBattles(); },
                   .askAgain = {this, &ArenaHomeScene::offerBattles}}
        .show(*this);
}

// Success updates the count and says so. Any other result goes to readNewsFirst(), and if that
// doesn't take it over, the count is fetched again.
void ArenaHomeScene::buyBattles() {
    askServer(this, ArenaPlayer::buyBattles, [this](ASYNC_RESULT result) {
        if (result == ASYNC_RESULT_SUCCESS) {
            m_layer->updateBattlesLeft();
            popups().showNotice(text::COMPLETE_RECOVERY_LINE_1);
        } else if (!readNewsFirst(*this, result)) {
            countBattles();
        }
    });
}

// New fights may be there and paid for, though the answer said nothing of them.
void ArenaHomeScene::countBattles() {
    fetch({&ArenaPlayer::fetch}, [this] { m_layer->updateBattlesLeft(); });
}

// ---- what explains ----

void ArenaHomeScene::showCharacter() {
    // Between seasons there is no character to visit, and a tap does nothing.
    if (const auto season = ArenaSeason::getInstance().getSeason()) {
        CharacterVisit::highest()
            .ofKind(static_cast<int>(season->topScreenDisplayCharacterId))
            .open(*this);
    }
}

void ArenaHomeScene::showRewards() {
    if (const auto season = ArenaSeason::getInstance().getSeason()) {
        RewardOverview::show(*this, *season, ArenaSeason::getInstance().getStageNum());
    }
}

void ArenaHomeScene::showSite() {
    const std::string mark = "[USER_CODE]";
    // A copy, so the player's own data keeps the mark. Only the first mark is replaced:
    // "id=[USER_CODE]" with the code 123 becomes "id=123". An address without it is opened as it
    // is.
    std::string address = ArenaPlayer::getInstance().get().siteUrl;
    if (const size_t at = address.find(mark); at != std::string::npos) {
        address.replace(at, mark.size(),
                        UserDataManager::getInstance().createUserData().getFriendCode());
    }
    execUrlScheme(address.c_str());
}

void ArenaHomeScene::showHelp() {
    // Each title stands with its number of pictures. The order matters, since a topic's position
    // also makes up the names of its files.
    const std::pair<const rzresource::StringResource&, int> topics[]{
        {text::HELP_MESSAGE_1, 1}, {text::HELP_MESSAGE_2, 2}, {text::HELP_MESSAGE_3, 1},
        {text::HELP_MESSAGE_4, 3}, {text::HELP_MESSAGE_5, 1}, {text::HELP_MESSAGE_6, 4}};
    std::vector<HelpTopic> help;
    for (const auto& [title, count] : topics) {
        HelpTopic topic{.title = title};
        for (int picture = 1; picture <= count; ++picture) {
            // The topic is added only after this loop, so the size is still the number of topics
            // before it. The second topic, with two pictures, gets zurovezeraro_help02_01.png and
            // zurovezeraro_help02_02.png.
            topic.pictures.push_back(formatText("zurovezeraro_help%02d_%02d.png",
                                                static_cast<int>(help.size()) + 1, picture));
        }
        help.push_back(topic);
    }
    showHelpTopics(*this, text::HELP_TITLE, help);
}
