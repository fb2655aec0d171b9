/*
 * Shows an opponent and the player's own crews before a fight, and leads on to the fight, to the
 * crew editor or back. Character pictures are loaded first, and only then does show() build the
 * plates, the pager and the buttons, so m_pager is null until that moment and whatever can run
 * earlier must test for it. The fight type picks the look, the crews and the checks, while the
 * visit decides which controls exist and whether the player may go back. Going back or into the
 * editor passes through leave(), which first saves a newly chosen page, and a fight passes its own
 * checks and saves only a changed crew. The virtual methods let a kind of match replace single
 * steps without touching this order.
 */
#include "scenes/arena/ArenaConfirmScene.h"

#include <utility>

#include "data/arena/ArenaPlayer.h"
#include "data/arena/CrewPower.h"
#include "data/arena/RumbleEvent.h"
#include "data/character/CharacterDataDetail.h"
#include "data/deck/ArenaDecks.h"
#include "data/user/UserDataManager.h"
#include "engine/Sprite.h"
#include "scenes/arena/ArenaCrews.h"
#include "scenes/arena/CardList.h"
#include "scenes/arena/ComputerReward.h"
#include "scenes/arena/FightStartScene.h"
#include "scenes/arena/FighterCard.h"
#include "scenes/arena/OpponentCrewIcons.h"
#include "scenes/deck/CrewEditor.h"
#include "scenes/deck/CrewPager.h"
#include "sound/SoundManager.h"
#include "text/zurovez_eraro_deck_edit.h"
#include "text/zurovez_eraro_rival_select.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/arena/OpponentPlate.h"
#include "ui/download/ResourceUpdateLayer.h"
#include "ui/elements/Parts.h"
#include "ui/frame/RZCommonMenu.h"
#include "ui/layout/zurovez_eraro_rival_confirm_scene.h"
#include "ui/popup/Popup.h"
#include "ui/scene/AskServer.h"
#include "ui/scene/BackKeyExecuteStatus.h"
#include "ui/scene/BackKeyNotAvailableToastDisplay.h"
#include "ui/scene/NewsFirst.h"
#include "ui/trail/TrailBonusPopup.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZMenu.h"
#include "ui/widgets/RZMenuItemSprite.h"

using namespace rzlayout::zurovez_eraro_rival_confirm_scene;
using engine::Node;

namespace text = rzresource::zurovez_eraro_rival_select;

namespace {

// The plates lie between the two halves of the VS effect, which sit at depths 2 and 5, and the
// buttons lie above all of them. A new layer has to fit into this order.
constexpr int kOpponentDepth = 4;
constexpr int kButtonDepth = 6;

// Only rivals and the event have a counter. The 0 for the other types makes addFightButton() draw
// no marks at all.
int fightsLeft(FightType type) {
    return type == FightType::Rival   ? ArenaPlayer::getInstance().getBattlesLeft()
           : type == FightType::Event ? RumbleEvent::getInstance().getChallengesLeft()
                                      : 0;
}

// On a trail nothing adds to a crew's power, so it isn't marked.
FontCodes::FONT_COLOR powerColor(FightType type) {
    return type == FightType::Trail ? FontCodes::FONT_COLOR_NORMAL : FontCodes::FONT_COLOR_YELLOW;
}

}  // namespace

// Members are initialised in the order in which the class declares them, so m_type is read before
// the opponent is moved away. Declaring m_opponent ahead of m_type would make this read a
// moved-from object.
ArenaConfirmScene::ArenaConfirmScene(Opponent opponent, Visit visit)
    : m_type(opponent.type), m_visit(visit), m_opponent(std::move(opponent)) {}

// A trail never uses Visit::Free here: either the player has to fight and can't go back, or he may
// only look and gets no fight or edit buttons.
TrailOpponentScene::TrailOpponentScene(const ArenaOpponents::Computer& opponent, bool mustFight)
    : ArenaConfirmScene(Opponent::onTrail(opponent),
                        mustFight ? Visit::MustFight : Visit::OnlyLook) {}

// Only the frame of the scene is set up here. Everything that depends on the crews or on pictures
// waits for show(), which loadResources() is given as its callback.
void ArenaConfirmScene::initAppearance() {
    startFade();
    setDimBackground();
    setCommonMenu(HEADER_NORMAL);
    getCommonMenu()->getFooter().setVisible(false);
    // This has to agree with backButtonPressed(), which refuses the other two visits. Otherwise
    // the title would offer a back button that only brings up a toast.
    const bool canLeave = m_visit == Visit::Free || m_visit == Visit::OnlyLook;
    const std::string title = m_type == FightType::Event ? text::AR_SCENE_TITLE_CONFIRM.get()
                                                         : text::SCENE_TITLE_CONFIRM.get();
    canLeave ? setSceneTitleWithBackButton(title) : setSceneTitle(title);
    loadResources(this, m_pictures, RESOURCE_CHARACTERS, getPictures(),
                  {this, &ArenaConfirmScene::show});
}

// The event's opponent can be left before his pictures are there.
void ArenaConfirmScene::keyBackClicked() {
    // Without a pager there is no chosen page to save, so backButtonPressed() pops the scene
    // directly. Once the pager exists, the event takes the base class's way like the other types.
    if (m_type == FightType::Event && !m_pager) {
        BackKeyExecuteStatus::instance()->setIsDone(true);
        backButtonPressed();
    } else {
        RZNormalScene::keyBackClicked();
    }
}

// Collects the first member of the opponent's crew and of each of the player's crews. Empty first
// places are skipped, so an opponent and three crews, one of them without a first member, give
// three ids. An id appears twice if the same character leads two crews. The crews come through
// countPages() and getCrew(), so a match that overrides these gets its own crews' pictures too.
std::vector<int64_t> ArenaConfirmScene::getPictures() const {
    std::vector<int64_t> ids;
    if (const DeckCharacter& first = m_opponent.getFirst()) {
        ids.push_back(first->characterId);
    }
    for (size_t page = 0; page < countPages(); ++page) {
        if (const DeckCharacter& first = getCrew(page).getFirst()) {
            ids.push_back(first->characterId);
        }
    }
    return ids;
}

// Runs once the pictures are there. The shown() hook comes last, so an override can count on the
// pager and the buttons being in place.
void ArenaConfirmScene::show() {
    m_isBackKeyEnabled = true;
    addBackground();
    const engine::Rect eventOpponent{{0, 255}, EventPlate::SIZE};
    CardList* const opponent = CardList::create(
        m_type == FightType::Event ? eventOpponent : N_OPPONENT_PLATE_ORIGIN.getRect(),
        {createOpponent()});
    getBaseLayer()->addChild(opponent, kOpponentDepth);
    buildPages();
    // The two conditions are independent: a visit that is only for looking can still turn the
    // pages but has no buttons, while one between fights has buttons but no arrows.
    if (m_visit != Visit::OnlyLook) {
        addButtons();
    }
    if (m_visit != Visit::BetweenFights) {
        addArrows();
    }
    shown();
}

// Each ground is anchored at the middle of its lower edge, so the y values are where the pictures
// begin: the player's at 0 and the opponent's at 225. The films at depths 2 and 5 enclose the
// plates at depth 4.
void ArenaConfirmScene::addEventBackground() {
    constexpr float kMiddle = 160;
    constexpr float kVs = 230;
    const std::string ground = "assault_rumble_opponentconfirm_bg_";
    // The first pair is written out because the type of the whole list is deduced from it; the
    // plain braces after it are then converted to that type.
    for (const auto& [name, y] : {std::pair("opponent.png", 225.0f), {"user.png", 0.0f}}) {
        addPicture(*getBaseLayer(), ground + name, {kMiddle, y}, 1)->setAnchorPoint({0.5f, 0});
    }
    for (const auto& [name, depth] : {std::pair("back.ssd", 2), {"front.ssd", 5}}) {
        RZSSPlayer* const film = UtilityForLayout::safeCreateForSSPlayer(
            std::string("assault_rumble_battle_VS_") + name);
        film->setLoop(1);
        film->setPosition({kMiddle, kVs});
        getBaseLayer()->addChild(film, depth);
    }
}

void ArenaConfirmScene::addBackground() {
    if (m_type == FightType::Event) {
        addEventBackground();
        return;
    }
    // Rivals and grand party opponents get the rival's background, and the remaining types that
    // reach this line get the computer's. The lower half is the same for both.
    const bool isPlayer = m_type == FightType::Rival || m_type == FightType::GrandParty;
    for (const rzlayout::Layout* const picture :
         {isPlayer ? &P_RIVAL_BG : &P_CPU_BG, &P_MYSELF_BG}) {
        getBaseLayer()->addChild(UtilityForLayout::createSpriteFromRZLayout(*picture), 1);
    }
    for (const auto& [effect, depth] : {std::pair(&S_VS_BACK_EFFECT, 2), {&S_VS_FRONT_EFFECT, 5}}) {
        RZSSPlayer* const film = UtilityForLayout::createSSPlayerFromRZLayout(*effect);
        film->setLoop(1);
        getBaseLayer()->addChild(film, depth);
    }
}

// ---- crews ----

CrewPage* ArenaConfirmScene::createEventOpponent() {
    constexpr auto kSide = EventPlate::Side::Other;
    const DeckCharacter& boss = m_opponent.getFirst();
    // The leader's id is copied into the lambda, with 0 standing for a crew without a first
    // member, so the plate can be made without going back to the boss reference. The name and
    // power are read through the scene, where m_opponent is const and stays as it was given.
    const auto createPlate = [this, leader = boss ? boss->characterId : 0] {
        EventPlate* const plate =
            EventPlate::create({kSide, leader, m_opponent.name, m_opponent.power});
        const RumbleEvent& event = RumbleEvent::getInstance();
        // At the highest level the plate gets a mark of its own in place of the level's number.
        if (event.isAtHighestLevel()) {
            plate->addHighestLevel();
        } else {
            plate->addStanding(event.get().level);
        }
        return plate;
    };
    return FighterCard::create({.look = &FighterCard::onEventPlate(kSide),
                                .createPlate = createPlate,
                                .members = m_opponent.members,
                                .hold = [this](const DeckCharacter& member) {
                                    showOpponentsMember(*this, ArenaKind::AssaultRumble, member);
                                }});
}

CrewPage* ArenaConfirmScene::createEventPage(size_t page) {
    constexpr auto kSide = EventPlate::Side::Own;
    const DeckCharacter& first = getCrew(page).getFirst();
    // The leader is fixed when the page is built, whereas the name and power are read when the
    // plate is made. A crew with a new leader therefore needs a new page, which is why
    // buildPages() recreates them all.
    const auto createPlate = [this, page, leader = first ? first->characterId : 0] {
        EventPlate* const plate = EventPlate::create(
            {kSide, leader, UserDataManager::getInstance().createUserData().getUserName(),
             getOwnPower(page)});
        plate->addStanding(RumbleEvent::getInstance().get().rank);
        return plate;
    };
    return FighterCard::create(
        {.look = &FighterCard::onEventPlate(kSide),
         .createPlate = createPlate,
         .members = getCrew(page).getMembers(),
         .showsArenaLimitBreaks = true,
         .finish =
             [this, page](FighterCard& card) {
                 // The board and the number share one point, so moving it moves both and the
                 // number stays on its board.
                 constexpr engine::Point kNumber{29, 131};
                 addPicture(card, "assault_rumble_opponentconfirm_board_edit.png", kNumber, 0);
                 addCrewNumber(card, kNumber, page, countPages());
             },
         .hold =
             [this](const DeckCharacter& member) {
                 showOwnMember(*this, ArenaKind::AssaultRumble, member, false);
             }});
}

CrewPage* ArenaConfirmScene::createOpponent() {
    if (m_type == FightType::Event) {
        return createEventOpponent();
    }
    const bool isRival = m_type == FightType::Rival;
    // The number of lines goes with what the tell callback adds: power, rank, stakes and name make
    // four for a rival, while power and name make two for the others. Adding a line there means
    // changing the count and the background here.
    FighterCard::Content content{
        .look = &FighterCard::beforeFight(),
        .pictures = {&P_PLATE_FRAME,
                     isRival ? &P_PLATE_RIVAL_CHARAICON_FRAME : &P_PLATE_CPU_CHARAICON_FRAME,
                     &P_PLATE_CHARAICON_BG},
        .members = m_opponent.members,
        .lines = isRival ? 4 : 2,
        .linesPlace = isRival ? &P_PLATE_INFO_4_BG : &P_PLATE_INFO_2_BG};
    content.tell = [this, isRival](OpponentPlate& plate) {
        plate.addPower(m_opponent.power, powerColor(m_type));
        if (isRival) {
            plate.addRank(m_opponent.ranking);
            plate.addStakes(m_opponent.pointsForWin, m_opponent.pointsForLoss);
        }
        plate.addName(m_opponent.name);
    };
    content.hold = [this](const DeckCharacter& member) {
        showOpponentsMember(*this, MatchKind::of(m_type).crews, member);
    };
    // Only a computer opponent carries a reward. While he is unbeaten, holding the reward's icon
    // shows what it is; afterwards the icon for a reward already received takes the place of that
    // touch area.
    if (m_type == FightType::Computer) {
        content.finish = [this](FighterCard& card) {
            card.add(P_PLATE_CPU_REWARD_ITEM_BG);
            ComputerReward::addIcon(card, m_opponent.computer, N_PLATE_CPU_REWARD_ITEM_ICON);
            if (m_opponent.computer.isBeaten) {
                card.add(P_PLATE_CPU_REWARD_GET_ICON);
            } else {
                card.addArea({.rect = P_PLATE_CPU_REWARD_ITEM_BG.getRect(), .hold = [this] {
                                  ComputerReward::show(*this, m_opponent.computer);
                              }});
            }
        };
    }
    return FighterCard::create(std::move(content));
}

// The fight type is turned into a kind of crew by MatchKind, and getCrew() uses the same mapping.
// An override of one usually needs the other as well, since pages are numbered from 0 up to this
// count.
size_t ArenaConfirmScene::countPages() const {
    return ArenaDecks::getInstance().getCount(MatchKind::of(m_type).crews);
}

const ArenaDeck& ArenaConfirmScene::getCrew(size_t page) const {
    return ArenaDecks::getInstance().get(MatchKind::of(m_type).crews, page);
}

CrewPage* ArenaConfirmScene::createPage(size_t page) {
    if (m_type == FightType::Event) {
        return createEventPage(page);
    }
    const ArenaKind kind = MatchKind::of(m_type).crews;
    const ArenaDeck& crew = getCrew(page);
    const bool hasRank = m_type == FightType::Rival;
    // As on the opponent's plate, the line count follows the tell callback: power, rank and name
    // make three against a rival, power and name make two otherwise.
    FighterCard::Content content{.look = &FighterCard::beforeFight(),
                                 .pictures = {&P_PLATE_FRAME, &P_PLATE_MYSELF_CHARAICON_FRAME,
                                              &P_PLATE_CHARAICON_BG, &P_PLATE_DECK_NO_BG},
                                 .showsArenaLimitBreaks = true,
                                 .lines = hasRank ? 3 : 2,
                                 .linesPlace = hasRank ? &P_PLATE_INFO_3_BG : &P_PLATE_INFO_2_BG};
    content.members = crew.getPacked();
    content.tell = [this, hasRank, page](OpponentPlate& plate) {
        plate.addPower(getOwnPower(page), powerColor(m_type));
        if (hasRank) {
            plate.addRank(ArenaPlayer::getInstance().get().ranking);
        }
        plate.addName(UserDataManager::getInstance().createUserData().getUserName());
    };
    content.finish = [this, page](FighterCard& card) {
        addCrewNumber(card, T_DECK_NO.getPoint(), page, countPages());
        // The mark is set while the card is being finished, but the hold callback below asks again
        // at each touch. A crew that is over the cost shows the mark and doesn't open its members'
        // details.
        if (isTooDear(page)) {
            card.add(P_PLATE_DECK_COST_OVER);
        }
    };
    content.hold = [this, kind, page](const DeckCharacter& member) {
        if (!isTooDear(page)) {
            showOwnMember(*this, kind, member, m_type == FightType::Trail);
        }
    };
    return FighterCard::create(std::move(content));
}

// Builds all pages anew and keeps the player where he was: the first call opens the active crew,
// later calls the page shown until now.
void ArenaConfirmScene::buildPages() {
    // The page must be read before the old pager is removed, because getPage() asks the pager
    // itself. From the removal until create() has returned, m_pager must not be used, so
    // createPage() and its callbacks work with the page number they are given.
    const size_t page =
        m_pager ? getPage() : ArenaDecks::getInstance().getActive(MatchKind::of(m_type).crews);
    if (m_pager) {
        m_pager->removeFromParent();
    }
    std::vector<CrewPage*> pages;
    for (size_t each = 0; each < countPages(); ++each) {
        pages.push_back(createPage(each));
    }
    m_pager = CrewPager::create({.frame = N_MYSELF_PLATE_ORIGIN, .pages = pages, .first = page});
    // The layouts have both plates count from their own edges.
    const float down = m_type == FightType::Event ? 120 : 110;
    m_pager->setPosition({0, -down});
    getBaseLayer()->addChild(m_pager, kOpponentDepth);
}

// Needs a pager, so it may only be called after buildPages() has run once. Pages count from 0.
size_t ArenaConfirmScene::getPage() const {
    return m_pager->getIndex();
}

void ArenaConfirmScene::addArrows() {
    using rzlayout::Layout;
    // In the event the arrows can be touched along the whole height of the plate.
    static constexpr Layout eventLeft =
        Layout::japanese(-3, 93, 26, 133, "common_left_arrow_anim.ssd.png", 0, 2, 2, 1);
    static constexpr Layout eventRight =
        Layout::japanese(301, 93, 26, 133, "common_right_arrow_anim.ssd.png", 0, 2, 2, 1);
    const bool isEvent = m_type == FightType::Event;
    // Each arrow consists of an animation and a blank menu made from the same layout, which takes
    // the touches. The direction goes to the pager as a step of -1 or 1.
    for (const auto& [arrow, direction] : {std::pair(isEvent ? &eventLeft : &S_ARROW_LEFT, -1),
                                           {isEvent ? &eventRight : &S_ARROW_RIGHT, 1}}) {
        getBaseLayer()->addChild(UtilityForLayout::createSSPlayerFromRZLayout(*arrow),
                                 kButtonDepth);
        getBaseLayer()->addChild(
            UtilityForLayout::createBlankRZMenuFromRZLayout(
                *arrow, [this, direction] { turn(direction); }, -1, TouchPriority::LIST),
            kButtonDepth);
    }
}

// Taps are dropped while the scene is busy, so the page can't change under a request that is still
// running.
void ArenaConfirmScene::turn(int direction) {
    if (!isBusy()) {
        SoundManager::playTapSE();
        m_pager->turn(direction);
    }
}

// ---- buttons ----

void ArenaConfirmScene::addEventButtons() {
    constexpr engine::Point kFight{160, 38};
    constexpr engine::Point kEdit{270, 42};
    // With three fights left the marks stand at 146.5, 160 and 173.5, which centres them on the
    // button at 160. Another number of marks still starts at 146.5 and so isn't centred.
    constexpr engine::Point kFirstMark{146.5f, 30};
    constexpr float kStep = 13.5f;
    const std::string button = "assault_rumble_opponentconfirm_btn_";
    addFightButton(button + "battle.png", kFight,
                   {button + "battle_times_on.png", kFirstMark, kStep}, fightsLeft(m_type));
    addEditButton(button + "deckedit.png", kEdit);
}

void ArenaConfirmScene::addButtons() {
    if (m_type == FightType::Event) {
        addEventButtons();
        return;
    }
    // The rival's mark is passed for the computer's button too, but it doesn't show there because
    // fightsLeft() gives 0 for such fights.
    addFightButton(m_type == FightType::Rival ? P_RIVAL_BTL_BTN : P_CPU_BTL_BTN,
                   P_RIVAL_BTL_BTN_CNT_ICON, fightsLeft(m_type));
    addEditButton(P_DECK_EDIT_BUTTON.getFilename(), P_DECK_EDIT_BUTTON.getCenterPoint());
    if (m_type == FightType::Trail) {
        const auto show = [this] {
            if (!isBusy()) {
                SoundManager::playTapSE();
                showTrailBonuses(*this);
            }
        };
        getBaseLayer()->addChild(
            UtilityForLayout::createCCMenuFromRZLayout(TRAIL_BONUS_BUTTON, show), kButtonDepth);
    }
}

// Turns a mark's layout, which is relative to the button, into a point on the screen. With a
// button at x 100 that is 120 wide, a mark at x 75 and no shift aside, the first mark is centred
// at 100 + 75 - 60 = 115. If the mark is 12 wide, the next ones follow at 127 and 139, as its
// width serves as the step.
void ArenaConfirmScene::addFightButton(const rzlayout::Layout& picture,
                                       const rzlayout::Layout& mark, int left, float aside) {
    const engine::Rect button = picture.getRect();
    addFightButton(picture.getFilename(), picture.getCenterPoint(),
                   {mark.getFilename(),
                    {button.x + mark.getRect().x - button.width / 2 + aside,
                     button.y + mark.getCenterPoint().y},
                    mark.getRect().width},
                   left);
}

void ArenaConfirmScene::addFightButton(const std::string& picture, const engine::Point& middle,
                                       const Marks& marks, int left) {
    addPictureButton(*getBaseLayer(), picture, middle, kButtonDepth, [this] {
        if (!isBusy()) {
            fight();
        }
    });
    // One mark is drawn for each fight left, and 0 draws none. They are plain pictures that aren't
    // kept anywhere, so they show the count from the time the buttons were added.
    for (int i = 0; i < left; ++i) {
        addPicture(*getBaseLayer(), marks.picture,
                   marks.first + engine::Point{marks.step * static_cast<float>(i), 0},
                   kButtonDepth);
    }
}

void ArenaConfirmScene::addEditButton(const std::string& picture, const engine::Point& middle) {
    addPictureButton(*getBaseLayer(), picture, middle, kButtonDepth, [this] {
        if (!isBusy()) {
            SoundManager::playTapSE();
            edit();
        }
    });
}

// Types without a period can be edited at any time; the others need checkArenaPeriod() to agree.
// The editor is opened from inside leave(), so a newly chosen page is dealt with before the scene
// changes.
void ArenaConfirmScene::edit() {
    const auto& period = MatchKind::of(m_type).period;
    if (!period || checkArenaPeriod(*this, *period)) {
        leave([this] {
            // Set directly before the push, so that callbackFromPopScene() can tell a return from
            // the editor from a return from some other scene.
            m_isEditing = true;
            pushScene(new CrewEditor({.kind = &ArenaCrews::kind(MatchKind::of(m_type).crews),
                                      .page = getPage(),
                                      .hasFooter = false,
                                      .isOnTrail = m_type == FightType::Trail}));
        });
    }
}

void ArenaConfirmScene::callbackFromPopScene() {
    // The exchange clears the flag while reading it, so one visit to the editor reloads the
    // pictures exactly once. Coming back from elsewhere leaves the pages as they are.
    if (std::exchange(m_isEditing, false)) {
        // Somebody else may lead now.
        loadResources(this, m_pictures, RESOURCE_CHARACTERS, getPictures(),
                      {this, &ArenaConfirmScene::showEdited});
    }
}

// buildPages() would stay on the page that was open before the editing. The active crew may be
// another one by now, so the new pager is moved to it afterwards.
void ArenaConfirmScene::showEdited() {
    const size_t active = ArenaDecks::getInstance().getActive(MatchKind::of(m_type).crews);
    buildPages();
    m_pager->show(active);
}

// The checks run in a fixed order: the period, a main member, the cost, and then whatever
// beforeNewFight() asks. Between the fights of a match the period and the cost no longer count,
// but a main member is still needed.
void ArenaConfirmScene::fight() {
    const auto& period = MatchKind::of(m_type).period;
    SoundManager::playSE("se_zurovez_eraro_opponent_confirmation_button.ogg");
    // A match that has begun may be finished after its period.
    if (m_visit != Visit::BetweenFights && period && !checkArenaPeriod(*this, *period)) {
        return;
    }
    // The page is read once and handed on by value, so the crew that was checked is also the one
    // that is saved and sent to fight.
    const size_t page = getPage();
    if (!hasMainMember(page)) {
        popups().showNotice(rzresource::zurovez_eraro_deck_edit::ALERT_NOT_MAIN_CHARACTER);
    } else if (m_visit != Visit::BetweenFights && isTooDear(page)) {
        offerEditor();
    } else {
        const auto go = [this, page] { fightOnceSaved(page); };
        // A grand party goes straight on, while the other types start only when beforeNewFight()
        // calls the callback.
        m_type == FightType::GrandParty ? go() : beforeNewFight(*this, go);
    }
}

// The server lets the crews fight that it knows, so a changed one is saved first.
void ArenaConfirmScene::fightOnceSaved(size_t page) {
    const ArenaKind kind = MatchKind::of(m_type).crews;
    const bool isParty = m_type == FightType::GrandParty;
    // begin() is called only when the fight really starts, so the power it hands over is worked
    // out after any saving.
    const auto go = [this, page] { topScene(new FightStartScene(begin(page))); };
    if (!hasUnsavedCrew(page)) {
        go();
        return;
    }
    // A party uses the virtual save(), which also makes the shown page the active one. The others
    // save their crews without touching the active choice; the fight carries its own deck number,
    // so that choice needn't match.
    const auto request = [this, kind, isParty](RZHttpAgent& agent, AsyncCallback done) {
        isParty ? save(agent, std::move(done))
                : ArenaDecks::getInstance().save(kind, agent, std::move(done));
    };
    // The fight starts only after a successful save. With any other result the scene stays and the
    // result goes to readNewsFirst().
    askServer(this, request, [this, go](ASYNC_RESULT result) {
        if (result == ASYNC_RESULT_SUCCESS) {
            go();
        } else {
            readNewsFirst(*this, result);
        }
    });
}

// Agreeing leads through edit() with its own check of the period. The fight isn't resumed after
// the editing, so the player has to press the button again and the cost is checked anew.
void ArenaConfirmScene::offerEditor() {
    popups().show({.rows = {text::POPUP_COST_OVER},
                   .buttons = {{text::POPUP_COST_OVER_YES, [this] { edit(); }},
                               {.label = text::POPUP_COST_OVER_NO, .isBack = true}}});
}

bool ArenaConfirmScene::hasMainMember(size_t page) const {
    return getCrew(page).canFight();
}

bool ArenaConfirmScene::hasUnsavedCrew(size_t page) const {
    return ArenaDecks::getInstance().hasChanged(MatchKind::of(m_type).crews, page);
}

bool ArenaConfirmScene::isTooDear(size_t page) const {
    // The event also takes crews that are too dear.
    return m_type != FightType::Event && getCrew(page).isTooDear(MatchKind::of(m_type).crews);
}

// The deck number is the page counted from 0, so the first crew fights as deck 0. The power comes
// from getOwnPower(), as on the player's plate, which keeps the number shown and the number handed
// over the same.
FightUnderWay ArenaConfirmScene::begin(size_t page) const {
    FightUnderWay underWay{.fight = m_opponent.getTarget()};
    underWay.fight.deck = static_cast<int>(page);
    underWay.fight.ownPower = getOwnPower(page);
    return underWay;
}

// The arena's rules are already counted in. They depend on the kind of crew and on whether this is
// a trail, so the same crew can have different powers in different fights.
int ArenaConfirmScene::getOwnPower(size_t page) const {
    const ArenaKind kind = MatchKind::of(m_type).crews;
    return getCrewPower(getCrew(page), getArenaRules(kind, m_type == FightType::Trail)).withRules;
}

// ---- away from here ----

bool ArenaConfirmScene::needsSave() const {
    // With crew 0 active and page 2 shown this is true; after turning back to page 0 it is false
    // again, and no request is made. A visit only for looking never changes the active crew.
    return m_visit != Visit::OnlyLook &&
           getPage() != ArenaDecks::getInstance().getActive(MatchKind::of(m_type).crews);
}

void ArenaConfirmScene::save(RZHttpAgent& agent, AsyncCallback done) {
    const ArenaKind kind = MatchKind::of(m_type).crews;
    // The attack crews have a request of their own for choosing one. For the other kinds the
    // choice is first set locally and then saved with the crews, so setActive() has to come before
    // save().
    if (kind == ArenaKind::Attack) {
        ArenaDecks::getInstance().chooseAttackDeck(getPage(), agent, std::move(done));
    } else {
        ArenaDecks::getInstance().setActive(kind, getPage());
        ArenaDecks::getInstance().save(kind, agent, std::move(done));
    }
}

void ArenaConfirmScene::leave(std::function<void()> go) {
    // The pager is tested first because needsSave() reads the current page from it. Without a
    // pager, or with the active crew on show, the callback runs at once and no request is sent.
    if (!m_pager || !needsSave()) {
        go();
        return;
    }
    const auto request = [this](RZHttpAgent& agent, AsyncCallback done) {
        save(agent, std::move(done));
    };
    m_saving.ask(*this, request, std::move(go));
}

// The visits that forbid leaving are sorted out first, whether or not the pictures are there.
// Before the pager exists the scene is popped directly, and after that only when nothing is
// running and through leave(), so that the chosen page is saved.
void ArenaConfirmScene::backButtonPressed() {
    if (m_visit == Visit::MustFight || m_visit == Visit::BetweenFights) {
        BackKeyNotAvailableToastDisplay::getInstance()->show();
    } else if (!m_pager) {
        SoundManager::playTapSE();
        popScene();
    } else if (!isBusy()) {
        SoundManager::playTapSE();
        leave([this] { popScene(); });
    }
}
