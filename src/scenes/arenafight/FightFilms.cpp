/*
 * Turns turning points of a fight into films: each show function fills a Look with file names,
 * swapped textures, guests and timing, then gives it to the view with add. Guests are handed over
 * as functions, so their nodes are made when the film calls for them, after the show function may
 * have returned; what they need is therefore captured, mostly by copy. The team decides names and
 * places throughout, the other side's parts and pictures carrying "enemy_" in their names. The
 * functions read the fight's state and never write it, so the state must already, or still, hold
 * what is to be shown.
 */
#include "scenes/arenafight/FightFilms.h"

#include <algorithm>

#include "engine/NineSlice.h"
#include "framework/core/TextFormat.h"
#include "framework/core/TextTools.h"
#include "scenes/arenafight/EffectPlates.h"
#include "scenes/arenafight/Faces.h"
#include "scenes/arenafight/FightFilm.h"
#include "scenes/arenafight/FightPanel.h"
#include "scenes/arenafight/FightView.h"
#include "scenes/arenafight/PassiveSign.h"
#include "ui/arena/OpponentPlate.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/richtext/RZTextArea.h"
#include "ui/scroll/RZSlideText.h"

namespace arenafight {
namespace {

using Guest = FightFilm::Guest;
using Look = FightFilm::Look;
using UtilityForKorvel::integerToZenkakuString;

// The width is fixed and the height follows from the text, which is why createWindow measures the
// result before it sizes its frame.
engine::Node* createText(const std::string& text, float width, FontCodes::FONT_PATTERN pattern) {
    return RZTextArea::createTextAreaAutoResizeHeight(
        text, width, {.pattern = pattern, .alignment = FontCodes::FONT_ALIGNMENT_CENTER});
}

// What belongs to the others has another name.
std::string partOf(Team team, const std::string& start, const std::string& end) {
    // The word goes between the two halves: "txt_" and "name_Null" give "txt_name_Null" for the
    // own team and "txt_enemy_name_Null" for the other.
    return start + (team == Team::Own ? "" : "enemy_") + end;
}

// ---- the beginning ----

engine::Node* createLine(const std::string& text, FontCodes::FONT_PATTERN pattern,
                         FontCodes::FONT_COLOR color, float anchor) {
    // The label hangs in an empty node, so its own anchor decides how the text lies about the
    // node's origin: with 0 it begins there, with 1 it ends there, however long it is.
    engine::Node* const line = engine::Node::create();
    RZLabelTTF* const label = RZLabelTTF::createWithColor(text, pattern, color);
    label->setAnchorPoint({anchor, 0.5f});
    line->addChild(label);
    return line;
}

engine::Node* createTitle(const std::string& text) {
    constexpr int kWidth = 200;
    constexpr int kHeight = 30;
    constexpr float kFoot = -5;
    engine::Node* const title = engine::Node::create();
    RZSlideText* const line = RZSlideText::create(
        text, {.width = kWidth, .height = kHeight, .pattern = FontCodes::FONT_PATTERN_10});
    line->setPosition({0, kFoot});
    line->startInnerScheduler();
    // The outer node keeps the offset of 5 downwards, which would be lost if the line itself were
    // the guest and had its position set anew.
    title->addChild(line);
    return title;
}

// Who leads a crew, whose it is, and how good.
void addRival(std::vector<Guest>& guests, const FightDescription& fight, Team team, int power) {
    constexpr float kScale = 0.8f;
    constexpr engine::Point kPlace{69.5f, 55};
    constexpr float kLeft = 0;
    constexpr float kRight = 1;
    const TeamDescription& described = fight.teams[team];
    const auto add = [&guests, team](engine::Node* node, const char* part, bool scales = false) {
        guests.push_back({.node = node, .part = partOf(team, "txt_", part), .scales = scales});
    };
    // A team with an empty field gets no figure, but its texts are still added. The first fighter
    // of the field stands for the crew.
    if (!described.field.empty()) {
        guests.push_back({.node = createFigure("zurovez_eraro_battle_start_mask.png",
                                               described.field.front().characterId, kScale, kPlace),
                          .part = partOf(team, "chara_", "mask_Null")});
    }
    // Outside Trail the power of both teams is yellow. In Trail it is yellow for the own team
    // alone, and only if its strength has changed. The colour touches nothing but the power.
    const bool isRaised =
        fight.battleType != FightType::Trail || (team == Team::Own && described.hasStrengthChanged);
    const auto color = isRaised ? FontCodes::FONT_COLOR_YELLOW : FontCodes::FONT_COLOR_NORMAL;
    add(createLine(described.nickname, FontCodes::FONT_PATTERN_12, FontCodes::FONT_COLOR_NORMAL,
                   kLeft),
        "name_Null");
    add(createTitle(described.achievement), "achievement_Null");
    add(createLine(integerToZenkakuString(power), FontCodes::FONT_PATTERN_10, color, kRight),
        "power_Null", true);
    // The ranking is told between rivals only; in other fights the list simply has one guest fewer
    // for each team.
    if (fight.battleType == FightType::Rival) {
        add(createLine(OpponentPlate::tellRank(described.startRanking), FontCodes::FONT_PATTERN_10,
                       FontCodes::FONT_COLOR_YELLOW, kRight),
            "rank_Null", true);
    }
}

// ---- what holds from the beginning ----

bool isOfTeams(const RunningEffect& running, Team team) {
    return running.source == Source::PassiveSkill && running.ownerTeam == team;
}

bool holdsForSomebody(const FightState& fight, int step) {
    // Steps count in pairs, even for the own team and odd for the other: 2 and 3 ask for the
    // teams' passive skills, 4 and 5 for the captains' effects. For 0 and 1 the team is worked out
    // but not used, since the stage belongs to nobody.
    const Team team = step % 2 == 0 ? Team::Own : Team::Other;
    return std::ranges::any_of(fight.effects, [&](const RunningEffect& running) {
        const bool isAsked = step <= 1   ? running.source == Source::Stage
                             : step <= 3 ? isOfTeams(running, team)
                                         : running.owner == CAPTAINS[team];
        // An effect without targets is not worth a film, even if it counts.
        return isAsked && running.counts() && !running.targets.empty();
    });
}

// A captain stands beside his film, which waits until all has been told of him.
Look ofCaptain(FightView& view, Team team) {
    // The character's id is copied into the guest function, but the round's condition keeps a
    // reference to the view and asks it anew each time, so the view has to outlive the film.
    constexpr float kScale = 0.6f;
    constexpr float kDrop = 5;
    static constexpr engine::Point kPlace{-124, -6.5f};
    const int id = view.fight()[CAPTAINS[team]].description->characterId;
    return {.file = team == Team::Own ? "zurovez_eraro_gp_battle_start_leaderskill.ssd"
                                      : "zurovez_eraro_gp_battle_start_leaderskill_enemy.ssd",
            .guests =
                [id] {
                    engine::Node* const face =
                        createFace("pbattle_battle_gp_leader_mask.png", id, kScale, kDrop);
                    face->setPosition(kPlace);
                    return std::vector{Guest{.node = face, .part = "leader_icon"}};
                },
            .rounds = {{"loop_start", "loop_end", [&view](const FightFilm&) {
                            // The stretch between the two marks goes on while at least one sign or
                            // one plate is left in the view; both kinds must be gone before the
                            // film moves past it.
                            return !view.all<PassiveSign>().empty() ||
                                   !view.all<EffectPlate>().empty();
                        }}}};
}

}  // namespace

void showBeginning(FightView& view, const PerTeam<int>& powers) {
    // Only the file names depend on this: a fight of rivals takes
    // "zurovez_eraro_battle_start_middle.ssd", others "zurovez_eraro_battle_start_cpu_middle.ssd",
    // and likewise for back and front.
    const bool isRivals = view.fight().description->battleType == FightType::Rival;
    const std::string name = std::string("zurovez_eraro_battle_start_") + (isRivals ? "" : "cpu_");
    view.add<FightFilm>(
        Look{.file = name + "middle.ssd",
             .back = name + "back.ssd",
             .front = name + "front.ssd",
             .changes = {{"zurovez_eraro_stage_dummy.png",
                          formatText("zurovez_eraro_stage_%d.png", view.fight().stage().number)}},
             .guests = [&fight = *view.fight().description, powers] {
                 // The powers are a copy, but the description is held by reference and must still
                 // exist when the film asks for its guests.
                 std::vector<Guest> guests;
                 for (const Team team : kTeams) {
                     addRival(guests, fight, team, powers[team]);
                 }
                 return guests;
             }});
}

// First the stage's, then both teams', then the captains'.
void showOpeningEffects(FightView& view, const FightEvent& event) {
    constexpr int kDelay = 6;
    constexpr float kWidth = 270;
    constexpr float kBelow = -20;
    const FightState& fight = view.fight();
    const int step = event.value;
    // Without an effect to tell of, the step adds no film and also leaves the enemies shown or
    // hidden as they were.
    if (!holdsForSomebody(fight, step)) {
        return;
    }
    Look look;
    // Steps 0 and 1 look alike: both show the stage's text, and the file depends on the game mode
    // alone.
    if (step <= 1) {
        const GameMode game = fight.mode.game;
        look.file = game == GameMode::GrandParty   ? "zurovez_eraro_gp_battle_start_specialrule.ssd"
                    : game == GameMode::ArenaEvent ? "zurovez_eraro_ar_battle_start_passive.ssd"
                                                   : "zurovez_eraro_battle_start_phase.ssd";
        look.guests = [text = fight.stage().effectText] {
            engine::Node* const words = createText(text, kWidth, FontCodes::FONT_PATTERN_12);
            // Anchored at the middle of its upper edge, the text grows downwards from 20 below the
            // origin, so more lines never push it up into the picture.
            words->setAnchorPoint({0.5f, 1});
            words->setPosition({0, kBelow});
            return std::vector{Guest{.node = words}};
        };
    } else {
        // Now one sees whom it concerns.
        view.showEnemies(true);
        // Steps 2 and 3 share one film without guests; from 4 on it is a captain's. Either way the
        // whole Look is replaced here.
        look = step <= 3 ? Look{.file = "zurovez_eraro_battle_start_passive.ssd"}
                         : ofCaptain(view, step == 4 ? Team::Own : Team::Other);
    }
    // Set after the branches, because the assignment in the second one would overwrite a delay
    // given earlier.
    look.delay = kDelay;
    view.add<FightFilm>(std::move(look));
}

// ---- who comes and who falls ----

void showEntry(FightView& view, const FightEvent& event, int before) {
    constexpr float kStep = 42;
    constexpr float kScale = 0.5f;
    // Static, because the guest function picks from it by team at run time, without capturing it
    // and after this call has ended.
    static constexpr PerTeam<engine::Point> kPlaces{{24, 36}, {4.5f, 36}};
    const Fighter& fighter = view.fight()[event.who];
    const Team team = fighter.team;
    // Both teams use the same film files. What tells them apart are the placeholder names being
    // swapped, "zurovez_eraro_battle_inout_in_dummy.png" or
    // "zurovez_eraro_battle_inout_in_enemy_dummy.png", the background put in, and the part the
    // figure hangs on.
    const std::string start = "zurovez_eraro_battle_inout_in_";
    const std::string side = team == Team::Own ? "" : "enemy_";
    view.add<FightFilm>(Look{
        .file = start + "front.ssd",
        .back = start + "back.ssd",
        .changes = {{start + side + "dummy.png", "zurovez_eraro_battle_inout_in.png"},
                    {start + "bg_" + side + "dummy.png",
                     start + (team == Team::Own ? "bg.png" : "bg_enemy.png")}},
        .guests =
            [start, side, team, id = fighter.description->characterId] {
                return std::vector<Guest>{
                    {.node = createFigure(start + side + "mask.png", id, kScale, kPlaces[team]),
                     .part = partOf(team, "in_chara_", "mask_Null"),
                     .mark = "in_chara_in",
                     .depth = 0}};
            },
        .place = {160, 240 - kStep * static_cast<float>(before)},
        .isBesideLast = before > 0,
        .isOwnEntry = team == Team::Own});
}

// Each comes a little after the one before him, and all leave together.
static FightFilm* showFaller(FightView& view, FighterId id, int index, int count) {
    // Delay and rest together are the same for every faller. With three of them the delays are 0,
    // 25 and 50 ticks and the rests at "move_end" 50, 25 and 0, so the first waits for the last. A
    // change to one formula needs the matching change in the other.
    constexpr int kApart = 25;
    constexpr engine::Point kStep{10, -7};
    constexpr float kScale = 0.8f;
    static constexpr PerTeam<engine::Point> kPlaces{{24.5f, 57.5f}, {90, 58.5f}};
    const FightState& fight = view.fight();
    const Team team = fight[id].team;
    const std::string start = "zurovez_eraro_battle_inout_out_";
    const std::string side = team == Team::Own ? "" : "enemy_";
    RZSSTextureChangeData changes{
        {start + side + "dummy.png", "zurovez_eraro_battle_inout_out.png"},
        {start + "bg_" + side + "dummy.png",
         start + (team == Team::Own ? "bg.png" : "bg_enemy.png")}};
    // The balloon speaks of effects that he owns and that still hold. Cancelled ones don't count,
    // and without any the balloon's placeholder is left unswapped.
    const bool losesEffect = std::ranges::any_of(fight.effects, [id](const RunningEffect& running) {
        return running.owner == id && running.holds && !running.isCancelled;
    });
    if (losesEffect) {
        const std::string balloon = std::string("zurovez_eraro_battle_inout_balloon_") +
                                    (team == Team::Own ? "self" : "enemy") + "_lost";
        changes.emplace_back(balloon + "_dummy.png", balloon + ".png");
    }
    // Panels are staggered so that they don't cover each other: the third of the own team stands
    // at 180, 226, the third of the others at 140, 226.
    const auto i = static_cast<float>(index);
    return view.add<FightFilm>(Look{
        .file = start + "front.ssd",
        .back = start + "back.ssd",
        .changes = changes,
        .guests =
            [start, side, team, character = fight[id].description->characterId] {
                return std::vector<Guest>{{.node = createFigure(start + side + "mask.png",
                                                                character, kScale, kPlaces[team]),
                                           .part = partOf(team, "out_chara_", "mask_Null"),
                                           .mark = "out_chara_in",
                                           .depth = 0}};
            },
        .place = {160 + (team == Team::Own ? kStep.x : -kStep.x) * i, 240 + kStep.y * i},
        .delay = index * kApart,
        .restMark = "move_end",
        .rest = (count - index - 1) * kApart,
        .isHeldFor = false});
}

// The fight lets the board stand as long as it needs.
void showFallen(FightView& view, const FightEvent& event) {
    // The event carries the losing team in its value and the fallen in its targets, whose order is
    // also the order in which the panels come.
    const auto team = static_cast<Team>(event.value);
    const auto fallen = static_cast<int>(event.targets.size());
    const std::string start = "zurovez_eraro_battle_inout_num_";
    RZSSTextureChangeData numbers;
    for (const Team side : kTeams) {
        const std::string enemy = side == Team::Own ? "" : "enemy_";
        // This must still be the count from before the fall, since the fallen are subtracted
        // below: with 5 shown and 2 fallen, "before_" gets the picture of 5 and "after_" that of
        // 3.
        const int left = view.fight().shown[side];
        const auto add = [&](const char* part, int number) {
            numbers.emplace_back(start + enemy + part + "dummy.png",
                                 start + enemy + std::to_string(number) + ".png");
        };
        if (side == team) {
            add("before_", left);
            add("after_", left - fallen);
        } else {
            // The team that lost nobody has a single number, whose placeholder has no "before_" or
            // "after_" in its name.
            add("", left);
        }
    }
    // Weak pointers, because the panels may be gone before the film of the numbers is. The
    // condition below keeps its own copy of the list.
    std::vector<WeakPointer<FightFilm>> panels;
    for (int i = 0; i < fallen; ++i) {
        panels.emplace_back(showFaller(view, event.targets[i], i, fallen));
    }
    view.add<FightFilm>(Look{.file = "zurovez_eraro_battle_inout_vs_num.ssd",
                             .changes = numbers,
                             .rounds = {{"num_loop_start", "battle_resume",
                                         [panels](const FightFilm&) {
                                             return std::ranges::any_of(
                                                 panels, [](const auto& panel) {
                                                     // A panel that no longer exists counts as ended;
                                                     // otherwise the loop would wait for it without end.
                                                     return panel && !panel->hasEnded();
                                                 });
                                         }}},
                             .isHeldFor = false});
}

// ---- the end ----

// Opens and closes with the film, which has marks for that. Null when there is nothing to tell.
static engine::Node* createWindow(const std::string& text) {
    // showLastSeconds passes this null on as the node of its guest.
    if (text.empty()) {
        return nullptr;
    }
    constexpr float kWidth = 340;
    constexpr float kText = 290;
    constexpr float kMargin = 73;
    constexpr float kBelow = 12;
    auto* const window = engine::NineSlice::create("zurovez_eraro_battle_time_alert_window.png",
                                                   {0, 0, 30, 30}, {0, 2.5f, 30, 27.5f});
    engine::Node* const words = createText(text, kText, FontCodes::FONT_PATTERN_13);
    // The frame follows the text: words 40 high are set at y 32 in a window 113 high, of which 73
    // is margin.
    const float height = words->getContentSize().height;
    words->setPosition({kWidth / 2, height / 2 + kBelow});
    // If the frame can't be made, the words are shown without it.
    if (!window) {
        return words;
    }
    window->setContentSize({kWidth, height + kMargin});
    window->setAnchorPoint({0.5f, 1});
    window->addChild(words);
    return window;
}

void showLastSeconds(FightView& view) {
    constexpr int kTen = 10;
    const StageDescription& stage = view.fight().stage();
    // Whole seconds only; a remainder of ticks is dropped.
    const int seconds = stage.warningTicks / TICKS_PER_SECOND;
    const std::string number = "zurovez_eraro_battle_time_alert_num_";
    // Gives the last digit of a value. For 30 seconds "d1" gets 0 and "d2", from 30 / 10, gets 3;
    // of a number above 99 only the last two digits would appear.
    const auto digit = [&number](int value) {
        return number + std::to_string(value % kTen) + ".png";
    };
    view.add<FightFilm>(Look{.file = "zurovez_eraro_battle_time_alert.ssd",
                             .changes = {{number + "d1_dummy.png", digit(seconds)},
                                         {number + "d2_dummy.png", digit(seconds / kTen)}},
                             .guests =
                                 [text = stage.warningText] {
                                     return std::vector{Guest{.node = createWindow(text),
                                                              .part = "window_Null",
                                                              .mark = "window_open",
                                                              .lastMark = "window_close",
                                                              .unfolds = true,
                                                              .depth = 0}};
                                 },
                             .isHeldFor = false});
    // Besides its glow, this element turns down the sound effects and readies the change of music
    // as soon as it is made.
    view.add<LastSeconds>();
}

void showEnd(FightView& view) {
    constexpr int kDelay = 40;
    const FightState& fight = view.fight();
    const bool isWon = fight.winner == Team::Own;
    // A bonus needs a won ArenaEvent fight; under the Survival rule at least one second must have
    // been survived as well.
    const bool hasBonus = fight.mode.game == GameMode::ArenaEvent && isWon &&
                          (!fight.stage().is(FightRule::Survival) || fight.survivedSeconds > 0);
    // The bonus comes first, then the film for time run out, which is kept for fights not won. A
    // victory decided by time gets the ordinary end.
    view.add<FightFilm>(Look{.file = hasBonus ? "zurovez_eraro_ar_battle_end_bonus.ssd"
                                     : fight.isDecidedByTime && !isWon
                                         ? "zurovez_eraro_battle_timeover.ssd"
                                         : "zurovez_eraro_battle_end.ssd",
                             .delay = kDelay});
}

}  // namespace arenafight
