// together [SEED [NUMBER]]: two phones play a battle for each seed from SEED on, by taps and
// swipes. Each game is killed in its own turn and in the partner's, and comes back; the line is bad
// at times. Tells what each battle had, and whatever the phones didn't see alike.
#include <gtest/gtest.h>

#include <cstdio>
#include <cstdlib>
#include <fstream>
#include <optional>

#include "battle/actors/Battle.h"
#include "battle/bars/StatusChip.h"
#include "battle/flow/QuestLogic.h"
#include "battle/menus/RetryPopup.h"
#include "battle/partner/PartnerHub.h"
#include "battle/partner/PartnerMenus.h"
#include "battle/run/BattleRun.h"
#include "battle/run/Waits.h"
#include "phone/Screen.h"
#include "sample/server/World.h"
#include "scenes/coop/CoopTopScene.h"
#include "scenes/quest/QuestScene.h"
#include "tests/kit/DeviceFolder.h"
#include "tests/kit/RandomQuest.h"
#include "tests/kit/Seeds.h"
#include "tests/kit/SharedTurns.h"
#include "tests/kit/Stage.h"
#include "tests/road/CoopFriend.h"
#include "tests/road/SideBySide.h"
#include "text/common.h"
#include "text/multi_quest_event_room_matching.h"
#include "text/quest.h"

using namespace Quest;
using sample::Json;

namespace {

// What a battle had on one phone.
enum Deed {
    // The order counts: the values before END index kDeeds, and play() prints from TAPS up to END.
    // A new deed to be told goes before END, with its words at the same place in kDeeds.
    TAPS,
    SKILLS,
    FORMS,
    FORTRESS,
    KILLS_IN_OWN,
    KILLS_IN_PARTNERS,
    PAYMENTS,
    RETREATS,
    // step() writes 1 plus isCleared() here: 2 is a battle won, 1 one that isn't, or not yet.
    END,
    // How many pictures have been asked for. Both phones use LEFT's row for it, while PICTURES
    // counts in each one's own row those it has taken.
    MOMENTS,
    PICTURES
};
constexpr const char* kDeeds[] = {"taps",
                                  "skills",
                                  "turns with other forms",
                                  "turns in a fortress",
                                  "kills in the own turn",
                                  "kills in the partner's",
                                  "payments",
                                  "retreats"};

// ---- the battle -----------------------------------------------------------------------------

// What some of the crew can do besides chance: forms of all kinds, and a fortress.
constexpr const char* kSpecials[] = {
    R"({"type":134,"fortress_position_x":90,"fortress_position_y":290,"door_position_x":20,)"
    R"("rear_position_x":60,"rear_position_y":290,"coefficient":0.5,"remain_hp_percent":0.5})",
    R"({"type":100,"turn":2})", R"({"type":124,"turn":2})",
    R"({"type":167,"turn":2,"attack":50,"positions":[1,2]})"};
// Captains jump, join, change gears, hide.
constexpr int kCaptainsForms[] = {48, 52, 53, 64, 89};

// Only a full crew can be a fortress.
void fillUp(Json& allies) {
    constexpr int kPlaces = 6;
    // Places that are taken stay as they are. A crew of four gets places 4 and 5, which are
    // columns 1 and 2 of row 3, at (91, 220) and (41, 220).
    for (int place = static_cast<int>(allies.size()); place < kPlaces; ++place) {
        // The newcomers are copies of the first ally, so the crew must have at least one.
        Json ally = allies.front();
        const int column = place % 2 + 1;
        const int row = place / 2 + 1;
        ally.update({{"unique_id", 9000 + place},
                     {"character_id", place + 1},
                     {"column", column},
                     {"row", row},
                     {"x", (column == 1 ? 105 : 55) + 14 * (2 - row)},
                     {"y", 382 - 54 * row}});
        allies.push_back(ally);
    }
}

// The same whoever asks for the crew.
void teach(Json& allies, uint32_t seed, int64_t owner) {
    // Comes first, so that the copies are dealt powers of their own below.
    fillUp(allies);
    for (Json& ally : allies) {
        // Seeded by battle, owner and place instead of drawn from one running row of numbers, so
        // the crew comes out alike in its owner's reply and in the partner's. Seed 3, owner 2, row
        // 1 and column 2 give 3000 + 200 + 10 + 2 = 3212.
        Dice dice(seed * 1000 + static_cast<uint32_t>(owner * 100) +
                  ally.at("row").get<uint32_t>() * 10 + ally.at("column").get<uint32_t>());
        const bool isCaptain = ally.at("row") == 1;
        // The first character of the powers' text is dropped before the braces go around it, so it
        // has to be a separator and no part of the first member.
        ally.update(Json::parse("{" + randomPowers(dice, isCaptain).substr(1) + "}"));
        // His pictures aren't on the phone.
        ally.erase("support_character");
        if (dice.happens(40)) {
            ally["ability"] = {{"start_at", 0},
                               {"interval", 2},
                               {"conditions", Json::array()},
                               {"effects", {Json::parse(kSpecials[dice.roll(0, 3)])}}};
        }
        if (isCaptain) {
            // Added behind the effects that are there already. The same fields go along whichever
            // type is dealt.
            ally["leader_skill"]["effects"].push_back({{"type", kCaptainsForms[dice.roll(0, 4)]},
                                                       {"stealth_turn", 2},
                                                       {"combine_turn", 2},
                                                       {"max_gear_count", 2},
                                                       {"max_renko_count", 2},
                                                       {"reduce_hp_percent", 0.1}});
        }
    }
}

// Toughness, strength and the state of the line are dealt once, before any request, and the
// handlers hold copies of them. So both players meet the same enemies, however often a start is
// asked for.
void prepare(sample::World& world, uint32_t seed) {
    Dice dice(seed);
    const int toughness = dice.roll(4, 20);
    // Some fell a party.
    const int strength = dice.happens(30) ? 20 : dice.roll(1, 4);
    const bool isLineBad = dice.happens(50);
    world.requests.addToReply("POST /quests/start.json", [=](sample::Player& player, Json& reply) {
        if (isLineBad) {
            // Trouble begins with the reply to the battle's start, so the room is made and found
            // on a good line.
            player.world.database.setTrouble(
                {.delay = std::chrono::milliseconds(200), .lost = 10, .doubled = 10, .late = 20});
        }
        teach(reply["allies"], seed, player.id());
        for (Json& wave : reply["enemies"]) {
            for (Json& enemy : wave["characters"]) {
                enemy["health"] = enemy["health"].get<int>() * toughness;
                enemy["attack_damage"] = enemy["attack_damage"].get<int>() * strength;
            }
        }
    });
    world.requests.addToReply("POST /coops/coop_user_deck",
                              [=](sample::Player& player, Json& reply) {
                                  // The crew in this reply belongs to the other player, so it is
                                  // taught with his id and gets the powers that his own start
                                  // reply has.
                                  for (const auto& [id, other] : player.world.players()) {
                                      if (id != player.id()) {
                                          teach(reply["coop_allies"], seed, id);
                                      }
                                  }
                              });
}

// lookAtTimes() adds the side and a number to this name, and compare() hands it to joinPictures();
// both need the same beginning.
std::string momentsOf(uint32_t seed) {
    return "together-" + std::to_string(seed) + "-moment";
}

// ---- who plays ------------------------------------------------------------------------------

class Fighter {
public:
    // The lives are part of the dice's seed, so a game that comes back doesn't repeat the rolls of
    // the one that was killed: seed 7 on side 1 in life 2 gives 700 + 50 + 2 = 752. The turns seen
    // in earlier lives come back from the notes.
    Fighter(CoopFriend& self, uint32_t seed, std::string notes)
        : m_self(self),
          m_seed(seed),
          m_notes(std::move(notes)),
          m_dice(seed * 100 + static_cast<uint32_t>(self.side * 50 + self.lives())),
          m_shared(read()) {}

    // To the end of the battle.
    void fight() {
        // Each turn comes to its end.
        bool isOver = false;
        // until() stops for three reasons. If a new turn began, m_turn is larger and the loop goes
        // on with 90 fresh seconds. If step() was true in the same turn, the battle is over. If
        // the time ran out, neither holds and the loop ends with isOver false. The -1 lets the
        // first round in while m_turn is still 0.
        for (int turn = -1; !isOver && turn < m_turn;) {
            turn = m_turn;
            isOver =
                m_self.until([&] { return step() || m_turn > turn; }, std::chrono::seconds(90)) &&
                m_turn == turn;
        }
        EXPECT_TRUE(isOver) << kNames[m_self.side] << " stands still in state " << m_state
                            << ", turn " << m_turn;
        if (!isOver) {
            m_self.phone.savePicture(picturePath("together-" + std::to_string(m_seed) + "-still-" +
                                                 std::to_string(m_self.side)));
        }
        EXPECT_EQ(m_shared.fault(), "") << kNames[m_self.side];
    }

private:
    // No file means a first life, which begins without turns.
    SharedTurns::Turns read() const {
        std::ifstream file(m_notes);
        return file ? Json::parse(file).get<SharedTurns::Turns>() : SharedTurns::Turns();
    }
    // Writes the whole set anew, for read() in the next life and for compare() at the end. Broken
    // UTF-8 is replaced, as dump() would otherwise throw.
    void write() const {
        std::ofstream(m_notes)
            << Json(m_shared.turns()).dump(-1, ' ', true, Json::error_handler_t::replace);
    }
    // Counted in the table and not in the Fighter, as the other phone's figures are read there
    // too.
    std::atomic<int>& deed(Deed deed) { return m_self.table.notes[m_self.side][deed]; }

    // What until() asks again and again. True only when the battle's scene is gone after it was
    // seen with a partner; before that, a missing scene means that the battle is still to come.
    bool step() {
        auto* const scene = RZScene<QuestScene>::current();
        if (!scene) {
            return m_hasBegun;
        }
        BattleRun& run = scene->run();
        // Without its partner the run isn't looked at yet, and m_hasBegun stays as it was.
        if (!run.partner) {
            return false;
        }
        m_hasBegun = true;
        m_state = static_cast<int>(run.logic->state());
        // Must not fall: fight() takes a larger value for a new turn and an equal one for the end
        // or a standstill.
        m_turn = std::max(m_turn, run.battle->progress.battleTurns);
        deed(END) = 1 + static_cast<int>(run.logic->isCleared());
        const size_t known = m_shared.turns().size();
        m_shared.tick(run);
        // Written as soon as a turn is added, and before killAtTimes() can end this life, so that
        // the kill doesn't take the turn with it.
        if (m_shared.turns().size() > known) {
            write();
        }
        countForms(run);
        lookAtTimes(run);
        killAtTimes(run);
        // The steps above run on each frame of the battle, but he taps only on every m_pace-th, so
        // that players differ in speed.
        if (++m_frames % m_pace == 0) {
            act(run);
        }
        return false;
    }

    void countForms(const BattleRun& run) {
        const Battle& battle = *run.battle;
        // The state can last for several frames, so the turn is noted in m_counted and counts
        // once. The state is asked first: in any other one the exchange isn't reached and doesn't
        // use the turn up.
        if (run.logic->state() != DirectorState::CoopTurnStart ||
            std::exchange(m_counted, battle.progress.battleTurns) == battle.progress.battleTurns) {
            return;
        }
        deed(FORTRESS) += battle.field.status.fortressActive;
        // One such ally is enough; the turn counts once however many have changed.
        deed(FORMS) += battle.field.allies.find([](const Actor& ally) {
            const CharacterForm& form = ally.uniqueAbnormalState;
            return form.transformTurns > 0 || form.toyTurns > 0 || form.jumpTurns > 0 ||
                   form.combineTurns > 0 || ally.uniqueParameter.stealthTurns > 0;
        }) != nullptr;
    }

    // Both take a picture at the same moment, which one of them chooses.
    void lookAtTimes(const BattleRun& run) {
        std::atomic<int>& moments = m_self.table.notes[LEFT][MOMENTS];
        const int turn = run.battle->progress.battleTurns;
        // Asked for in turns 3, 6, 9 and so on, by the phone whose player may act. m_looked keeps
        // it to once a turn, and as it starts at 0, turn 0 asks for nothing.
        if (run.logic->mayPlayerAct() && turn % 3 == 0 && std::exchange(m_looked, turn) != turn) {
            ++moments;
        }
        std::atomic<int>& taken = deed(PICTURES);
        // Each phone finds here that it is behind and takes one picture a step until it has caught
        // up. The numbers start at 0 on both, so the same number is the same moment.
        if (taken < moments) {
            m_self.phone.savePicture(picturePath(momentsOf(m_seed) +
                                                 (m_self.side == LEFT ? "-left-" : "-right-") +
                                                 std::to_string(taken++)));
        }
    }

    void killAtTimes(const BattleRun& run) {
        constexpr int kFrames = 400;
        const bool isOwn = run.partner->turns().isTurnOf(TurnKeeper::Who::Me);
        const Deed kind = isOwn ? KILLS_IN_OWN : KILLS_IN_PARTNERS;
        // Once for each kind, not in the first turn and not while the party is down. With one
        // chance in 400 a step, about 63 of 100 have been killed after 400 steps.
        if (deed(kind) < 1 && run.battle->progress.battleTurns > 1 &&
            run.battle->field.status.teamHp > 0 && m_dice.roll(1, kFrames) == 1) {
            // Noted before the kill, as nothing after it can be relied on; otherwise the next life
            // would do it again.
            ++deed(kind);
            m_self.kill();
        }
    }

    bool press(const std::string& text) { return tapText(m_self.phone, text); }

    void act(BattleRun& run) {
        using namespace rzresource;
        // Windows come before the field, and the order of these cases is the order in which they
        // are cleared away. A case that has been dealt with returns, so that the next look sees
        // what came of it.
        if (run.elements->find<RetryPopup>()) {
            // He pays once.
            const bool pays = deed(PAYMENTS) == 0;
            if (isShown(quest::CONTINUE_1)) {
                if (press(pays ? common::YES_STR : common::NO_STR)) {
                    // Counted only if the button was there to be pressed, and before the kill
                    // below, so that he doesn't pay again in his next life.
                    deed(PAYMENTS) += pays;
                    if (pays && m_dice.happens(50)) {
                        // Before his party stands again, or just as it does.
                        m_self.rest(m_dice.roll(0, 30) / 10.0);
                        m_self.kill();
                    }
                }
            } else if (!press(common::YES_STR)) {
                // Whatever else the popup asks is agreed to, by YES or, where there is none, by
                // OK.
                press(common::OK_STR);
            }
            m_self.rest(1);
            return;
        }
        if (run.elements->find<PartnerLostMenu>()) {
            // He waits for him, if he can.
            press(common::NO_STR) || press(common::OK_STR);
            m_self.rest(1);
            return;
        }
        // Doesn't return: an OK on the page that the swipe has reached is pressed right below.
        if (run.waits->any({Wait::Tip})) {
            // Through its pages.
            swipe({250, 250}, {60, 250});
        }
        if (press(common::OK_STR)) {
            return;
        }
        if (run.waits->any({Wait::Choice})) {
            choose(run);
        } else if (run.logic->mayPlayerAct()) {
            // With seeds 5, 10, 15 and so on the left one gives up from turn 7 on; until then he
            // plays like the others.
            const bool retreats = m_seed % 5 == 0 && m_self.side == LEFT &&
                                  run.battle->progress.battleTurns > 6 && deed(RETREATS) == 0;
            retreats ? retreat() : play(run);
        }
    }

    void retreat() {
        using namespace rzresource;
        // Opens the menu. If its entry isn't to be seen yet, nothing is counted and the next act()
        // tries again.
        m_self.tap(30, 467);
        if (press(quest::MENU_RETIRE)) {
            m_self.rest(1);
            // Adds 1 only if YES was pressed; until then act() keeps sending him here.
            deed(RETREATS) += press(common::YES_STR);
        }
    }

    engine::Point chipPoint(const BattleRun& run) {
        const StatusChip* const chip = StatusChip::at(run, m_dice.roll(0, 5));
        // A slot may have no chip. The fixed point gives choose() something to touch even so.
        return chip ? chip->touchPoint() : engine::Point{160, 40};
    }

    void swipe(engine::Point from, engine::Point to) {
        constexpr int kSteps = 6;
        Phone& phone = m_self.phone;
        phone.touchBegan(0, from.x, from.y);
        // The touch moves in sixths of the way with a frame's rest before each, so the game sees a
        // path and no leap. From x 250 to 60 the first move is at about 218. The cast keeps the
        // division from giving 0.
        for (int i = 1; i <= kSteps; ++i) {
            m_self.rest(1.0 / 60);
            const engine::Point at = from + (to - from) * (static_cast<float>(i) / kSteps);
            phone.touchMoved(0, at.x, at.y);
        }
        phone.touchEnded(0, to.x, to.y);
    }

    // Members, slots, or something in a window.
    void choose(const BattleRun& run) {
        const engine::Point point = chipPoint(run);
        // Tried without knowing what is asked for. A try that doesn't fit does no harm to the
        // flow, as act() comes back here while the choice is open.
        switch (m_dice.roll(0, 3)) {
        case 0: m_self.phone.tap(point.x, point.y); break;
        case 1: swipe(point, chipPoint(run)); break;
        case 2:
            m_self.phone.tap(static_cast<float>(m_dice.roll(30, 290)),
                             static_cast<float>(m_dice.roll(130, 400)));
            break;
        default: press(rzresource::common::YES_STR) || press(rzresource::quest::KETTEI); break;
        }
    }

    void play(const BattleRun& run) {
        const StatusChip* const chip = StatusChip::at(run, m_dice.roll(0, 5));
        // This go is given up; the next one rolls another slot.
        if (!chip || !chip->mayBeTapped()) {
            return;
        }
        const engine::Point point = chip->touchPoint();
        // Swipes are tried only before the turn's first attack; after that he just taps.
        if (run.battle->taps.attackCount == 0 && m_dice.happens(50)) {
            swipe(point, point + engine::Point{0, 70});
            m_self.rest(0.2);
            // Counts only if the swipe has led to a skill or a change, not for the swipe itself.
            deed(SKILLS) += run.waits->any({Wait::Skill, Wait::Change});
        } else {
            m_self.phone.tap(point.x, point.y);
            ++deed(TAPS);
        }
    }

    CoopFriend& m_self;
    const uint32_t m_seed;
    const std::string m_notes;
    Dice m_dice;
    SharedTurns m_shared;
    // Members are set in the order they are declared: m_pace rolls m_dice, and m_shared is read
    // from the file in m_notes, so those two must stand before them.
    const int m_pace = m_dice.roll(8, 30);
    int m_frames = 0;
    int m_state = 0;
    int m_turn = 0;
    int m_counted = 0;
    int m_looked = 0;
    bool m_hasBegun = false;
};

// From the launch back into the battle that was left.
void resume(CoopFriend& self) {
    int frame = 0;
    EXPECT_TRUE(self.until(
        [&] {
            if (RZScene<QuestScene>::current()) {
                return true;
            }
            // On every 20th look he says YES to what is asked, or taps the screen to get on where
            // there is no YES.
            if (++frame % 20 == 0 && !tapText(self.phone, rzresource::common::YES_STR)) {
                self.phone.tap(160, 300);
            }
            return false;
        },
        std::chrono::seconds(120)));
}

// Runs once for each life of a phone. The first goes through the room, where the left one makes it
// and departs while the right one finds it and is ready; later ones go straight back into the
// battle.
void play(CoopFriend& self, uint32_t seed, const std::string& notes) {
    if (self.lives() > 0) {
        resume(self);
    } else {
        self.openEvent();
        self.side == LEFT ? self.makeRoom() : self.findRoom();
        self.seesPartner();
        if (self.side == LEFT) {
            self.departs();
        } else {
            self.tap(rzresource::multi_quest_event_room_matching::READY_STR);
        }
    }
    Fighter(self, seed, notes).fight();
    self.rest(2);
    self.look();
    // The left one alone reports, from both rows of the table, so the line is printed once.
    if (self.side == RIGHT) {
        return;
    }
    const auto& deeds = self.table.notes;
    std::printf("%u:", seed);
    for (int deed = TAPS; deed < END; ++deed) {
        std::printf(" %s %d + %d,", kDeeds[deed], deeds[LEFT][deed].load(),
                    deeds[RIGHT][deed].load());
    }
    std::printf(" %s\n", deeds[LEFT][END] != deeds[RIGHT][END] ? "ENDED OTHERWISE FOR EACH"
                         : deeds[LEFT][END] == 2               ? "both have won"
                                                               : "neither has won");
    EXPECT_EQ(deeds[LEFT][END], deeds[RIGHT][END]);
}

SharedTurns::Turns readTurns(const std::string& path) {
    std::ifstream file(path);
    return file ? Json::parse(file).get<SharedTurns::Turns>() : SharedTurns::Turns();
}

void compare(uint32_t seed) {
    const DeviceFolder notes;
    // Both phones get the same part; the side tells them apart and names their notes, "0" for the
    // left and "1" for the right.
    const auto part = [&](CoopFriend& self) {
        play(self, seed, notes.path(std::to_string(self.side)));
    };
    playTogether("together-" + std::to_string(seed), part, part,
                 [seed](sample::World& world) { prepare(world, seed); });
    joinPictures(momentsOf(seed));
    const SharedTurns::Turns left = readTurns(notes.path("0"));
    const SharedTurns::Turns right = readTurns(notes.path("1"));
    // Turns that both have noted. Printed because an empty difference says little if few turns
    // stand behind it.
    const auto both =
        std::ranges::count_if(left, [&](const auto& turn) { return right.contains(turn.first); });
    const std::string difference = SharedTurns::difference(left, right);
    std::printf("%u: %ld turns compared; %s\n", seed, static_cast<long>(both), difference.c_str());
    EXPECT_EQ(difference, "");
}

}  // namespace

int main(int count, char** arguments) {
    testing::InitGoogleTest();
    Seeds seeds(count, arguments, 10);
    for (const uint32_t seed : seeds.all()) {
        // In a process of its own, so that one battle's faults aren't counted for the next ones.
        seeds.faults += runInOwnProcess([seed] { compare(seed); }) != 0;
    }
    return seeds.faults > 0;
}
