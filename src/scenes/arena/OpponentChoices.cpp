/*
 * Fetches computers, rivals or grand parties and turns each reply into an OpponentChoices, which
 * the list's screen shows without knowing the kind. OpponentList::of() picks the set of functions
 * for a fight type. A fetch converts the opponents, puts functions that build their cards into the
 * choices and hands these on with the result. The cards themselves are made later, when the screen
 * calls those functions, so the functions hold their own copies of the opponent. A search only
 * asks the server for other opponents; its caller has to fetch the list again.
 */
#include "scenes/arena/OpponentChoices.h"

#include <algorithm>

#include "data/arena/ArenaLessons.h"
#include "data/arena/ArenaPlayer.h"
#include "data/arena/ArenaSeason.h"
#include "data/arena/GrandParty.h"
#include "data/character/CharacterDataDetail.h"
#include "data/user/Login.h"
#include "engine/ColorLayer.h"
#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "framework/core/TextTools.h"
#include "scenes/arena/ArenaConfirmScene.h"
#include "scenes/arena/ComputerReward.h"
#include "scenes/arena/FighterCard.h"
#include "scenes/arena/LentCrewScene.h"
#include "scenes/arena/OpponentCrewIcons.h"
#include "scenes/arena/OpponentsScene.h"
#include "scenes/arena/PartyCards.h"
#include "text/zurovez_eraro_rival_select.h"
#include "ui/arena/OpponentPlate.h"
#include "ui/label/LiveText.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/layout/zurovez_eraro_rival_select_scene.h"
#include "ui/util/TimeText.h"

using namespace rzlayout::zurovez_eraro_rival_select_scene;
using UtilityForKorvel::integerToZenkakuString;

namespace text = rzresource::zurovez_eraro_rival_select;

namespace {

// One id, or none for an empty crew, so that no picture is asked for where nobody stands.
std::vector<int64_t> firstOf(const Opponent& opponent) {
    const DeckCharacter& first = opponent.getFirst();
    return first ? std::vector<int64_t>{first->characterId} : std::vector<int64_t>();
}

// ---- computers ----

constexpr int kForGood = 1;

// Those who wait for the player, then who is still locked, then who is beaten.
bool isBefore(const ArenaOpponents::Computer& one, const ArenaOpponents::Computer& other) {
    // The lock is looked at first, so somebody both locked and beaten stands among the locked.
    // Within a rank the higher priority comes first, as it is negated, and equal priorities go by
    // the lower id. With priorities 5 and 9, both waiting, -9 is less than -5 and the 9 leads.
    const auto rank = [](const ArenaOpponents::Computer& each) {
        return each.isLocked ? 1 : each.isBeaten ? 2 : 0;
    };
    return std::tuple(rank(one), -one.priority, one.id) <
           std::tuple(rank(other), -other.priority, other.id);
}

// The first lessons are about an opponent who doesn't leave, so those with an end are left out.
bool isAtFirstLessons() {
    const auto step = ArenaLessons::getInstance().get(ArenaLessons::Course::Arena);
    // Compares the steps by their order in the enum; both ends are included.
    return step >= ArenaLessons::Step::FirstFight && step <= ArenaLessons::Step::Five;
}

void addRemainingTime(FighterCard& card, int64_t end) {
    card.addFromCorner(P_PLATE_CPU_SPECIAL_RIBBON);
    RZLabelTTF* const label = RZLabelTTF::createWithLayout("", T_CPU_SPECIAL_REMAINING_DATE);
    label->setAnchorPoint({0, 0});
    label->setPosition(T_CPU_SPECIAL_REMAINING_DATE.getPoint());
    card.addChild(label);
    // The text is made by a function that asks for the server's time on each call, so the time
    // left is counted from now and not from when the card was built.
    LiveText::keep(label, [end] {
        const int64_t now = Login::getServerTime();
        return std::string(text::REMAINING) + UtilityForDateTime::countdownStr(now, now, end);
    });
}

// Over the crew, which can't be looked at yet.
void addUnlockCondition(FighterCard& card, const std::string& words) {
    constexpr engine::Color4 kShade{0, 0, 0, 160};
    const engine::Rect place = P_PLATE_CHARAICON_BG.getRect();
    engine::ColorLayer* const shade = engine::ColorLayer::create(kShade);
    shade->setContentSize(place.size());
    shade->setPosition(place.origin());
    card.addChild(shade);
    RZLabelTTF* const label = RZLabelTTF::createWithColor(words, FontCodes::FONT_PATTERN_12,
                                                          FontCodes::FONT_COLOR_YELLOW);
    label->setPosition(place.center());
    card.addChild(label);
}

// Adds what depends on the computer's state. Locked comes before beaten, and only somebody who is
// neither gets the area that shows the reward when held.
void finishComputer(FighterCard& card, OpponentsScene& screen,
                    const ArenaOpponents::Computer& computer) {
    const engine::Node* const reward = card.addFromCorner(P_PLATE_CPU_REWARD_ITEM_BG);
    ComputerReward::addIcon(card, computer, N_PLATE_CPU_REWARD_ITEM_ICON);
    // An end of 0 means that he stays for good.
    if (computer.endAt != 0) {
        addRemainingTime(card, computer.endAt);
    }
    if (computer.isLocked) {
        card.add(P_PLATE_CPU_LOCK_MASK);
        card.addFromCorner(P_PLATE_CPU_LOCK_ICON);
        addUnlockCondition(card, computer.unlockCondition);
    } else if (computer.isBeaten) {
        // Somebody with an end gets no cleared icon when beaten, just the sign that the reward was
        // received. The mask in createComputerCard() follows the same rule.
        if (computer.endAt == 0) {
            card.add(P_PLATE_CPU_CLEARED_ICON);
        }
        card.addFromCorner(P_PLATE_CPU_REWARD_GET_ICON);
    } else {
        // The area takes its rectangle from the reward's background, which therefore has to be
        // added before.
        card.addArea({.rect = reward->getBoundingBox(),
                      .hold = [&screen, computer] { ComputerReward::show(screen, computer); }});
    }
}

CrewPage* createComputerCard(OpponentsScene& screen, const Opponent& opponent) {
    const bool isLocked = opponent.computer.isLocked;
    FighterCard::Content content{.look = &FighterCard::inListOfComputers(),
                                 .pictures = {&P_PLATE_CPU_FRAME, &P_PLATE_CHARAICON_BG},
                                 .members = opponent.members,
                                 .lines = 2,
                                 .linesPlace = &P_PLATE_INFO_2_BG};
    if (opponent.computer.isBeaten && opponent.computer.endAt == 0) {
        // Goes in at index 1, between the frame and the background of the icons, so the order
        // becomes frame, mask, background.
        content.pictures.insert(content.pictures.begin() + 1, &P_PLATE_CPU_DEFEAT_MASK);
    }
    // The functions copy the opponent, as the reference given to this function needn't last as
    // long as the card. The screen is held by reference and has to outlive the card.
    content.tell = [opponent](OpponentPlate& plate) {
        plate.addPower(opponent.power);
        plate.addName(opponent.name);
    };
    content.finish = [&screen, opponent](FighterCard& card) {
        finishComputer(card, screen, opponent.computer);
    };
    // Without a tap function a locked card leads nowhere; holding a member does nothing there
    // either.
    if (!isLocked) {
        content.tap = [&screen, opponent] { screen.open(new ArenaConfirmScene(opponent)); };
    }
    content.hold = [&screen, isLocked](const DeckCharacter& member) {
        if (!isLocked) {
            showOpponentsMember(screen, ArenaKind::Attack, member);
        }
    };
    return FighterCard::create(std::move(content));
}

// Sorts a copy of the computers, then in one pass builds the choices, counts the beaten ones and
// looks for the one who has just been unlocked. The order of the choices is the order of the
// cards.
OpponentChoices chooseComputers(const ArenaOpponents::Computers& computers) {
    std::vector<ArenaOpponents::Computer> sorted = computers.all;
    std::ranges::sort(sorted, isBefore);
    if (isAtFirstLessons()) {
        std::erase_if(sorted, [](const auto& computer) { return computer.endAt != 0; });
    }
    constexpr int kThreeDigits = 100;
    OpponentChoices choices;
    int beaten = 0;
    int all = 0;
    for (const ArenaOpponents::Computer& computer : sorted) {
        const Opponent opponent = Opponent::of(computer);
        // Every category but kForGood belongs to the second tab.
        const bool isOfEvent = computer.category != kForGood;
        choices.all.push_back(
            {firstOf(opponent), isOfEvent,
             [opponent](OpponentsScene& screen) { return createComputerCard(screen, opponent); },
             [opponent](OpponentsScene& screen) { screen.open(new LentCrewScene(opponent)); }});
        // Only those without an end count for the standing. With ten such computers, four of them
        // beaten, and two more with an end, it tells of 4 and 10.
        if (computer.endAt == 0) {
            ++all;
            beaten += computer.isBeaten ? 1 : 0;
        }
        // One event opponent who is unbeaten and not yet over is enough. An end of 0 lies before
        // the server's time and so doesn't count.
        choices.hasLimitedBoss |=
            isOfEvent && !computer.isBeaten && computer.endAt >= Login::getServerTime();
        // Needs the choice pushed just above, whose card function is copied. The unlocked one thus
        // gets a card for the announcement and another in the list. If he was left out for the
        // first lessons, nothing is announced.
        if (computer.id == computers.unlockedId) {
            choices.unlockedWords = formatText(text::PLATE_UNLOCK.get(), computer.name);
            choices.createUnlocked = choices.all.back().createCard;
        }
    }
    choices.standing = formatText(text::PLATE_CPU_CLEAR.get(), integerToZenkakuString(beaten),
                                  integerToZenkakuString(all));
    // From 100 beaten on the text changes to another font pattern; 99 still has the default one.
    if (beaten >= kThreeDigits) {
        choices.standingPattern = FontCodes::FONT_PATTERN_8;
    }
    return choices;
}

void fetchComputers(RZHttpAgent& agent, OpponentList::Done done) {
    ArenaOpponents::fetchComputers(
        agent, [done = std::move(done)](RZHttpAgent& same, ASYNC_RESULT result,
                                        const ArenaOpponents::Computers& computers) {
            // The choices are built whatever the result is, and the receiver has to look at the
            // result before using them.
            done(same, result, chooseComputers(computers));
        });
}

// ---- rivals ----

CrewPage* createRivalCard(OpponentsScene& screen, const Opponent& opponent) {
    FighterCard::Content content{.look = &FighterCard::inList(),
                                 .pictures = {&P_PLATE_RIVAL_FRAME, &P_PLATE_CHARAICON_BG},
                                 .members = opponent.members,
                                 .lines = 3,
                                 .linesPlace = &P_PLATE_INFO_3_BG};
    // Points at stake and rank are told here, which a computer's card doesn't have; so there are
    // three lines instead of two.
    content.tell = [opponent](OpponentPlate& plate) {
        plate.addPower(opponent.power);
        plate.addStakes(opponent.pointsForWin, opponent.pointsForLoss);
        plate.addNameAndRank(opponent.name, opponent.ranking);
    };
    content.tap = [&screen, opponent] { screen.open(new ArenaConfirmScene(opponent)); };
    content.hold = [&screen](const DeckCharacter& member) {
        showOpponentsMember(screen, ArenaKind::Attack, member);
    };
    return FighterCard::create(std::move(content));
}

void fetchRivals(RZHttpAgent& agent, OpponentList::Done done) {
    ArenaOpponents::fetchRivals(agent, [done = std::move(done)](
                                           RZHttpAgent& same, ASYNC_RESULT result,
                                           const std::vector<ArenaOpponents::Rival>& rivals) {
        OpponentChoices choices;
        for (const ArenaOpponents::Rival& rival : rivals) {
            const Opponent opponent = Opponent::of(rival);
            choices.all.push_back(
                {firstOf(opponent), false,
                 [opponent](OpponentsScene& screen) { return createRivalCard(screen, opponent); },
                 [opponent](OpponentsScene& screen) {
                     // In the lesson the confirmation opens as a visit that must end in a fight,
                     // unlike after a tap on the card.
                     screen.open(
                         new ArenaConfirmScene(opponent, ArenaConfirmScene::Visit::MustFight));
                 }});
        }
        // The player's own rank comes from ArenaPlayer and not from the list of rivals.
        choices.standing = OpponentPlate::tellRank(ArenaPlayer::getInstance().get().ranking);
        done(same, result, choices);
    });
}

void searchRivals(int, RZHttpAgent& agent, AsyncCallback done) {
    // Another try would search again; the list is fetched in any case.
    callServer(
        agent,
        {.path = "/pirates_opponents/matching", .body = "", .isOnce = true, .judge = judgeNews},
        [](const JsonTree&) {}, std::move(done));
}

// ---- parties ----

void fetchParties(RZHttpAgent& agent, OpponentList::Done done) {
    ArenaOpponents::fetchParties(
        agent, [done = std::move(done)](RZHttpAgent& same, ASYNC_RESULT result,
                                        const ArenaOpponents::Parties& parties) {
            // A count of searches comes only with parties. Rivals keep the default of -1, which
            // means no limit.
            OpponentChoices choices{.searchesLeft = parties.searchesLeft};
            for (const GrandPartyMatch::Rival& rival : parties.rivals) {
                // Parties get no function for a lesson, so fightInLesson stays empty and must be
                // checked before a call.
                choices.all.push_back(
                    {PartyCards::getFirsts(rival), false, [rival](OpponentsScene& screen) {
                         return PartyCards::createChoice(screen, rival);
                     }});
            }
            // Tells of added searches once the list is shown; without any, the news stay empty.
            if (parties.searchesAdded > 0) {
                choices.news.push_back(
                    formatText(text::GP_INCREMENTED_COUNT_TEXT_1.get(), parties.searchesAdded) +
                    "\n" + text::GP_INCREMENTED_COUNT_TEXT_2.get());
            }
            done(same, result, choices);
        });
}

void searchParties(int searchesLeft, RZHttpAgent& agent, AsyncCallback done) {
    // A negative number means no limit and is sent as JSON null. With 3 left the body is
    // {"remain_matching_count":3}, with -1 it is {"remain_matching_count":null}.
    const std::string left = searchesLeft < 0 ? "null" : std::to_string(searchesLeft);
    callServer(
        agent,
        {.path = "/pirates_gp_opponents/matching",
         .body = R"({"remain_matching_count":)" + left + "}",
         .isOnce = true,
         .judge = judgeNews},
        [](const JsonTree&) {}, std::move(done));
}

}  // namespace

// The three tables are made once and live until the program ends, so callers may keep the
// reference. Computers have no search, which is how the screen knows to leave out the button. A
// type that is neither GrandParty nor Rival gets the computers.
const OpponentList& OpponentList::of(FightType type) {
    static const OpponentList computers{
        .fetch = fetchComputers, .hasTabs = true, .caption = &P_MYSELF_PLATE_CLEAR};
    static const OpponentList rivals{
        .fetch = fetchRivals, .search = searchRivals, .caption = &P_MYSELF_PLATE_RANK};
    static const OpponentList parties{
        .fetch = fetchParties, .search = searchParties, .createOwnCrews = PartyCards::createFooter};
    return type == FightType::GrandParty ? parties : type == FightType::Rival ? rivals : computers;
}
