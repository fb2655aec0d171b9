#include "scenes/arenafight/FightFilms.h"

#include "data/character/CharacterDataFactory.h"
#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "framework/core/TextTools.h"
#include "scenes/arenafight/Faces.h"
#include "scenes/arenafight/FightFilm.h"
#include "scenes/arenafight/FightView.h"
#include "scenes/arenafight/FigureFiles.h"
#include "scenes/arenafight/KindLook.h"
#include "sound/SoundManager.h"
#include "text/zurovez_eraro_opponent_data_plate.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/richtext/RZTextArea.h"
#include "ui/util/UtilityForCharacter.h"
#include "ui/util/UtilityForFile.h"

namespace arenafight {
namespace {

namespace plate = rzresource::zurovez_eraro_opponent_data_plate;
using UtilityForKorvel::integerToZenkakuString;

constexpr int kRivals = 2;

bool isOwn(const Fighter& fighter) {
    return fighter.team == Team::Own;
}

// A large line at some height over the film's middle, and a text below it.
engine::Node* createWords(const std::string& title, const std::string& text, float height,
                          float width = 270) {
    constexpr float kText = -20;
    engine::Node* const words = engine::Node::create();
    if (!title.empty()) {
        RZLabelTTF* const label = RZLabelTTF::createNormalFont(title, FontCodes::FONT_PATTERN_16);
        label->setPosition({0, height});
        words->addChild(label);
    }
    if (!text.empty()) {
        RZTextArea* const area = RZTextArea::createTextAreaAutoResizeHeight(
            text, width,
            {.pattern = FontCodes::FONT_PATTERN_12, .alignment = FontCodes::FONT_ALIGNMENT_CENTER});
        area->setAnchorPoint({0.5f, 1});
        area->setPosition({0, height + kText});
        words->addChild(area);
    }
    return words;
}

std::string nameOf(const Fighter& fighter) {
    const auto character = CharacterDataFactory::createLiteCharacterDataFromMasterData(
        fighter.description->characterId);
    return character ? character->name : "";
}

// Each stands a little behind the one before him.
engine::Node* createFallen(const std::vector<int>& characters, Team team,
                           const std::string& counts) {
    constexpr float kScale = 0.8f;
    constexpr float kStep = 52;
    constexpr float kHigh = 105;
    const char* const mask = team == Team::Own ? "zurovez_eraro_battle_inout_out_mask.png"
                                               : "zurovez_eraro_battle_inout_out_enemy_mask.png";
    engine::Node* const board = createWords(counts, "", 34);
    const float first = -kStep * static_cast<float>(characters.size() - 1) / 2;
    for (size_t i = 0; i < characters.size(); ++i) {
        engine::Node* const face = createFace(mask, characters[i], kScale, 0);
        face->setPosition({first + kStep * static_cast<float>(i), kHigh});
        board->addChild(face, -static_cast<int>(i) - 1);
    }
    return board;
}

// Null for somebody without pictures.
engine::Node* createAttack(const FighterDescription& fighter, bool looksLeft) {
    constexpr float kScale = 1.15f;
    constexpr float kAboveWords = 85;
    const FigureFile file = figureFile(fighter, Picture::Attack, looksLeft);
    RZSSPlayer* const figure = file.name.empty() ? nullptr : RZSSPlayer::create(file.name, 1);
    if (figure) {
        turnFigure(*figure, file);
        figure->setScale(figure->getScale() * kScale);
        figure->setPosition({0, kAboveWords});
    }
    return figure;
}

// Only some have one for their super skill.
std::string findPortrait(int characterId) {
    const std::string file = formatText("motion_%04d_super_skill.ssd", characterId);
    return UtilityForFile::isExistFile(file) ? file : std::string();
}

// Who leads a crew, whose it is, and how good.
engine::Node* createRival(const FightDescription& fight, Team team, int power) {
    constexpr float kWidth = 150;
    constexpr float kFace = 0.8f;
    constexpr float kAboveWords = 68;
    const TeamDescription& described = fight.teams[team];
    std::string text = described.achievement;
    const auto addLine = [&text](const std::string& line) {
        text += (text.empty() ? "" : "\n") + line;
    };
    if (fight.battleType == kRivals) {
        addLine(described.startRanking < 1
                    ? std::string(plate::PLATE_RANK_OUTSIDE_RANGE)
                    : formatText(plate::PLATE_RANK.get(),
                                 integerToZenkakuString(described.startRanking)));
    }
    addLine(integerToZenkakuString(power));
    engine::Node* const rival = createWords(described.nickname, text, 0, kWidth);
    if (!described.field.empty()) {
        engine::Node* const face = createFace("zurovez_eraro_battle_start_mask.png",
                                              described.field.front().characterId, kFace, 0);
        face->setPosition({0, kAboveWords});
        rival->addChild(face, -1);
    }
    return rival;
}

}  // namespace

void showBeginning(FightView& view, const PerTeam<int>& powers) {
    const bool isRivals = view.fight().description->battleType == kRivals;
    const std::string name = std::string("zurovez_eraro_battle_start_") + (isRivals ? "" : "cpu_");
    RZSSTextureChangeData changes;
    changes.emplace_back("zurovez_eraro_stage_dummy.png",
                         formatText("zurovez_eraro_stage_%d.png", view.fight().stage().number));
    view.add<FightFilm>(
        FightFilm::Look{.file = name + "front.ssd",
                        .back = name + "back.ssd",
                        .changes = changes,
                        .content = [&fight = *view.fight().description, powers] {
                            constexpr engine::Point kOwn{-80, 60};
                            constexpr engine::Point kOther{80, 60};
                            engine::Node* const rivals = engine::Node::create();
                            for (const Team team : kTeams) {
                                engine::Node* const rival = createRival(fight, team, powers[team]);
                                rival->setPosition(team == Team::Own ? kOwn : kOther);
                                rivals->addChild(rival);
                            }
                            return rivals;
                        }});
}

// First the stage's, then both teams', then the captains'.
void showOpeningEffects(FightView& view, const FightEvent& event) {
    const FightState& fight = view.fight();
    const GameMode game = fight.mode.game;
    const int step = event.value;
    std::string file;
    std::string text;
    if (step <= 1) {
        file = game == GameMode::GrandParty   ? "zurovez_eraro_gp_battle_start_specialrule.ssd"
               : game == GameMode::ArenaEvent ? "zurovez_eraro_ar_battle_start_passive.ssd"
                                              : "zurovez_eraro_battle_start_phase.ssd";
        text = fight.stage().effectText;
        if (text.empty()) {
            return;
        }
    } else if (step <= 3) {
        const Team team = step == 2 ? Team::Own : Team::Other;
        bool hasSkills = false;
        for (const FighterId id : fight.field[team]) {
            hasSkills = hasSkills || fight[id].description->passiveSkill;
        }
        if (!hasSkills) {
            return;
        }
        file = "zurovez_eraro_battle_start_passive.ssd";
    } else {
        const Team team = step == 4 ? Team::Own : Team::Other;
        if (!fight.hasCaptain(team) || !fight[CAPTAINS[team]].description->passiveSkill) {
            return;
        }
        file = team == Team::Own ? "zurovez_eraro_gp_battle_start_leaderskill.ssd"
                                 : "zurovez_eraro_gp_battle_start_leaderskill_enemy.ssd";
    }
    view.add<FightFilm>(
        FightFilm::Look{.file = file, .content = [text] { return createWords("", text, 0); }});
}

void showCutIn(FightView& view, const FightEvent& event) {
    constexpr int kRare = 6;
    const Fighter& user = view.fight()[event.by];
    const auto kind = static_cast<SkillKind>(event.value);
    const std::string enemy = isOwn(user) ? "" : "enemy_";
    const std::string rare = user.description->rarity >= kRare ? "rare_" : "";
    const std::string start =
        kind == SkillKind::Captains
            ? std::string("zurovez_eraro_gp_burst_cutin_") + (isOwn(user) ? "ally" : "enemy")
        : kind == SkillKind::Super ? "zurovez_eraro_superskill_cutin_" + enemy + "front"
                                   : "zurovez_eraro_battle_cutin_" + enemy + rare + "front_01";
    const std::string back =
        kind == SkillKind::Super ? "zurovez_eraro_superskill_cutin_" + enemy + "back.ssd"
        : kind == SkillKind::Active
            ? "zurovez_eraro_battle_cutin_" + enemy + rare + "back_01.ssd"
            : formatText("zurovez_eraro_gp_burst_bg_%s_%02d.ssd", isOwn(user) ? "ally" : "enemy",
                         std::max(user.description->style, 1));
    const int characterId = user.description->characterId;
    const FightState& fight = view.fight();
    const SkillWords told =
        fight.run ? skillWords(fight, user, *fight.run->skill) : SkillWords{nameOf(user)};
    const std::string mask = isOwn(user) ? "zurovez_eraro_battle_cutin_mask.png"
                                         : "zurovez_eraro_battle_cutin_enemy_mask.png";
    const std::string portrait =
        kind == SkillKind::Super ? findPortrait(characterId) : std::string();
    view.add<FightFilm>(FightFilm::Look{
        .file = start + ".ssd",
        .back = back,
        .changes = {{"character_dummy_c1.png",
                     UtilityForCharacter::getCharacterEntireFilename(characterId)}},
        .content =
            [mask, kind, isOther = !isOwn(user), fighter = user.description, characterId, told,
             hasPortrait = !portrait.empty()] {
                constexpr float kScale = 2;
                constexpr float kWords = 32;
                constexpr engine::Point kFace{0, 125};
                engine::Node* const words = createWords(told.name, told.text, kWords);
                if (engine::Node* const figure =
                        kind == SkillKind::Captains ? createAttack(*fighter, isOther) : nullptr) {
                    words->addChild(figure, -1);
                } else if (!hasPortrait) {
                    engine::Node* const face = createFace(mask, characterId, kScale, 0);
                    face->setPosition(kFace);
                    words->addChild(face, -1);
                }
                return words;
            },
        .portrait = portrait});
}

void showEntry(FightView& view, const FightEvent& event, int before) {
    constexpr float kStep = 42;
    const Fighter& fighter = view.fight()[event.who];
    const std::string enemy = isOwn(fighter) ? "" : "enemy_";
    RZSSTextureChangeData changes;
    changes.emplace_back("zurovez_eraro_battle_inout_in_" + enemy + "dummy.png",
                         "zurovez_eraro_battle_inout_in.png");
    view.add<FightFilm>(
        FightFilm::Look{.file = "zurovez_eraro_battle_inout_in_front.ssd",
                        .back = "zurovez_eraro_battle_inout_in_back.ssd",
                        .changes = changes,
                        .content = [name = nameOf(fighter)] { return createWords(name, "", 34); },
                        .place = {160, 240 - kStep * static_cast<float>(before)},
                        .isBesideLast = before > 0});
}

// The fight lets the board stand as long as it needs.
void showFallen(FightView& view, const FightEvent& event) {
    const auto team = static_cast<Team>(event.value);
    std::vector<int> characters;
    for (const FighterId id : event.targets) {
        characters.push_back(view.fight()[id].description->characterId);
    }
    const PerTeam<int> left = view.fight().shown;
    const auto fallen = static_cast<int>(event.targets.size());
    const std::string counts = formatText("%d  -  %d", left.own - (team == Team::Own ? fallen : 0),
                                          left.other - (team == Team::Own ? 0 : fallen));
    view.add<FightFilm>(
        FightFilm::Look{.file = "zurovez_eraro_battle_inout_out_front.ssd",
                        .back = "zurovez_eraro_battle_inout_out_back.ssd",
                        .content = [=] { return createFallen(characters, team, counts); },
                        .isHeldFor = false});
}

void showLastSeconds(FightView& view) {
    constexpr int kTen = 10;
    const StageDescription& stage = view.fight().stage();
    const int seconds = stage.warningTicks / TICKS_PER_SECOND;
    RZSSTextureChangeData changes;
    changes.emplace_back("zurovez_eraro_battle_time_alert_num_d1_dummy.png",
                         formatText("zurovez_eraro_battle_time_alert_num_%d.png", seconds % kTen));
    changes.emplace_back(
        "zurovez_eraro_battle_time_alert_num_d2_dummy.png",
        formatText("zurovez_eraro_battle_time_alert_num_%d.png", seconds / kTen % kTen));
    view.add<FightFilm>(
        FightFilm::Look{.file = "zurovez_eraro_battle_time_alert.ssd",
                        .changes = changes,
                        .content = [text = stage.warningText] { return createWords("", text, 0); },
                        .isHeldFor = false});
    if (!stage.lastMusic.empty()) {
        SoundManager::fadeOutAndPlayBGM(stage.lastMusic);
    }
}

void showEnd(FightView& view) {
    const FightState& fight = view.fight();
    const bool isEventWon = fight.mode.game == GameMode::ArenaEvent && fight.winner == Team::Own;
    view.add<FightFilm>(FightFilm::Look{.file = isEventWon ? "zurovez_eraro_ar_battle_end_bonus.ssd"
                                                : fight.isDecidedByTime
                                                    ? "zurovez_eraro_battle_timeover.ssd"
                                                    : "zurovez_eraro_battle_end.ssd"});
}

}  // namespace arenafight
