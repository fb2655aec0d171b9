/*
 * Turns the use of a skill into one or two films added to the view. showCutIn() reads the kind of
 * skill from the event: active and captains' skills get one film each, described by a Look that
 * ofActiveSkill() or ofCaptain() fills in, while a super skill gets a front and a back film. A
 * Look holds file names, the marks between which the film goes round, and functions that the film
 * asks for its guests and its progress. Those functions outlive the calls that make them, so they
 * keep copies of what they need.
 */
#include "scenes/arenafight/CutIns.h"

#include <algorithm>

#include "data/character/VersusForms.h"
#include "framework/core/TextFormat.h"
#include "scenes/arenafight/Faces.h"
#include "scenes/arenafight/FightFilm.h"
#include "scenes/arenafight/FightView.h"
#include "scenes/arenafight/FigureFiles.h"
#include "scenes/arenafight/KindLook.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/util/UtilityForCharacter.h"
#include "ui/util/UtilityForFile.h"

namespace arenafight {
namespace {

using Guest = FightFilm::Guest;
using Look = FightFilm::Look;

bool hasEffectsLeft(const FightFilm& film) {
    return !film.isPlayingOut();
}

// A name over what it does, in a row of the film.
Guest createName(const SkillWords& words, float turn) {
    constexpr float kMost = 310;
    constexpr float kApart = 8;
    engine::Node* const name = engine::Node::create();
    RZLabelTTF* title = RZLabelTTF::createNormalFont(words.name, FontCodes::FONT_PATTERN_16);
    // The size can only be measured once the label exists, so a name wider than 310 is made a
    // second time in the smaller font.
    if (title->getContentSize().width > kMost) {
        title = RZLabelTTF::createNormalFont(words.name, FontCodes::FONT_PATTERN_13);
    }
    title->setPosition({0, -kApart});
    name->addChild(title);
    RZLabelTTF* const text = RZLabelTTF::createNormalFont(words.text, FontCodes::FONT_PATTERN_8);
    text->setPosition({0, kApart});
    name->addChild(text);
    name->setRotation(turn);
    return {.node = name, .part = "skillname_Null", .mark = "skillname_on"};
}

SkillWords wordsOf(const FightState& fight, const Fighter& user) {
    // Without a running skill the words stay empty instead of reading through a null run.
    return fight.run ? skillWords(fight, user, *fight.run->skill) : SkillWords();
}

Look ofActiveSkill(const FightState& fight, const Fighter& user) {
    constexpr int kRare = 6;
    constexpr float kScale = 1.1f;
    constexpr float kTurn = 6;
    static constexpr PerTeam<engine::Point> kPlaces{{133.5f, 182}, {11.5f, 181}};
    const bool isOwn = user.team == Team::Own;
    const std::string start = std::string("zurovez_eraro_battle_cutin_") + (isOwn ? "" : "enemy_");
    // Rarity 6 and above takes other films, but the mask is the same for all: an enemy of rarity 6
    // gets "enemy_rare_front_01.ssd" together with "enemy_mask.png".
    const std::string rare = user.description->rarity >= kRare ? "rare_" : "";
    return {.file = start + rare + "front_01.ssd",
            .back = start + rare + "back_01.ssd",
            .guests =
                [words = wordsOf(fight, user), mask = start + "mask.png",
                 id = user.description->characterId, team = user.team] {
                    return std::vector<Guest>{
                        {.node = createFigure(mask, id, kScale, kPlaces[team]),
                         .part = "mask_Null",
                         .mark = "cutin_chara_on",
                         .depth = 0},
                        createName(words, team == Team::Own ? -kTurn : kTurn)};
                },
            .rounds = {{"loop_start", "loop_end", hasEffectsLeft}},
            .isOpeningOver = [](const FightFilm& film) { return film.isBackOver(); },
            .isOfSkill = true};
}

// Null for somebody without pictures.
RZSSPlayer* createStriker(const FighterDescription& fighter, bool looksLeft) {
    constexpr float kScale = 1.15f;
    const FigureFile file = figureFile(fighter, Picture::Attack, looksLeft);
    RZSSPlayer* const figure = file.name.empty() ? nullptr : RZSSPlayer::create(file.name, 1);
    if (figure) {
        turnFigure(*figure, file);
        // Multiplies the scale that the figure has by now, so it must come after turnFigure() to
        // keep what was set there.
        figure->setScale(figure->getScale() * kScale);
    }
    return figure;
}

// The film goes round twice: first until the striker is done, then as long as effects are left.
// The sides share their code and differ in file names and in the way the striker looks: only an
// enemy's looks left.
Look ofCaptain(const FightState& fight, const Fighter& user) {
    constexpr size_t kSound = 1;
    const bool isOwn = user.team == Team::Own;
    const char* const side = isOwn ? "ally" : "enemy";
    const FighterDescription& described = *user.description;
    const std::vector<std::string>& sounds = described.hitSounds;
    return {
        .file = std::string("zurovez_eraro_gp_burst_cutin_") + side + ".ssd",
        .back =
            formatText("zurovez_eraro_gp_burst_bg_%s_%02d.ssd", side, std::max(described.style, 1)),
        .changes = {{"character_dummy_c1.png",
                     UtilityForCharacter::getCharacterEntireFilename(
                         VersusForms::getWholeId(described.characterId))}},
        .guests =
            [words = wordsOf(fight, user)] {
                Guest name = createName(words, 0);
                name.lastMark = FightFilm::STRIKER_GOES;
                return std::vector{name};
            },
        .striker = [fighter = user.description, isOwn] { return createStriker(*fighter, !isOwn); },
        .hitSound = kSound < sounds.size() ? sounds[kSound] : "",
        .rounds = {{"chara_loop_start", "chara_loop_end",
                    [](const FightFilm& film) { return !film.isStrikerDone(); }},
                   {"effect_loop_start", "effect_loop_end", hasEffectsLeft}},
        .isOpeningOver =
            [](const FightFilm& film) {
                // A film that ends without passing the mark counts too, or its opening would never
                // be over.
                return film.hasPassed("effect_loop_start") || film.isOver();
            },
        .isOfSkill = true};
}

}  // namespace

// Character 12 has "motion_0012_super_skill.ssd" if that file exists. The empty result is passed
// on as the portrait by showCutIn().
std::string findPortrait(int characterId) {
    const std::string file = formatText("motion_%04d_super_skill.ssd", characterId);
    return UtilityForFile::isExistFile(file) ? file : std::string();
}

void showCutIn(FightView& view, const FightEvent& event) {
    const FightState& fight = view.fight();
    const Fighter& user = fight[event.by];
    // The event carries the kind of skill as a plain number, and event.by must be a real fighter,
    // as he is looked up before anything is checked.
    const auto kind = static_cast<SkillKind>(event.value);
    if (kind != SkillKind::Super) {
        view.add<FightFilm>(kind == SkillKind::Captains ? ofCaptain(fight, user)
                                                        : ofActiveSkill(fight, user));
        return;
    }
    const std::string start =
        std::string("zurovez_eraro_superskill_cutin_") + (user.team == Team::Own ? "" : "enemy_");
    // The front film has no rounds and runs through once, with the portrait if there is one.
    view.add<FightFilm>(Look{.file = start + "front.ssd",
                             .portrait = findPortrait(user.description->characterId),
                             .isOfSkill = true});
    // Goes on behind the effects.
    view.add<FightFilm>(Look{.file = start + "back.ssd",
                             .rounds = {{"loop_start", "loop_end", hasEffectsLeft}},
                             .isOpeningOver = [](const FightFilm&) { return true; },
                             .isOfSkill = true});
}

}  // namespace arenafight
