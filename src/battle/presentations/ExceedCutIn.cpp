/*
 * Puts together the look of an exceed skill's cut-in, according to whether the skill is about one
 * attribute, one type or several things. exceedCutIn() chooses the files for that kind, then adds
 * balls for the user, and a portrait and balls for up to five fellows. formsOf() and find() tell
 * what in a character matches the skill, both for choosing fellows and for colouring balls.
 * showExceedBalls() shows such balls as effects in the battle instead of as layers of a cut-in.
 * Nothing is kept between calls.
 */
#include "battle/presentations/ExceedCutIn.h"

#include <algorithm>
#include <array>

#include "battle/actors/Battle.h"
#include "battle/actors/ExceedReach.h"
#include "battle/data/Contains.h"
#include "battle/elements/Effect.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/presentations/SkillFiles.h"
#include "battle/rules/States.h"
#include "battle/run/BattleRun.h"
#include "framework/core/TextFormat.h"
#include "ui/util/ScreenGeometry.h"

namespace Quest {
namespace {

// Must stay above the two names built from it, since strings in one file are set up in the order
// in which they stand.
const std::string kCommon = "_supernaturalization_activate_";
const std::string kAttributeArt = "attribute" + kCommon + "cutin_";
const std::string kTypeArt = "type" + kCommon + "cutin_";

// Above the back layer at -20 and below the icons at 15.
constexpr int kBallDepth = -15;
// The mark in the main animation at which the balls set out and the back layer comes to rest.
constexpr const char* kBallsMove = "ball_move_start";

std::string twoDigits(int number) {
    return formatText("%02d", number);
}

// Pictures by attribute and by type of character, in place of those that belong to none.
void color(RZSSTextureChangeData& pictures, const std::string& base, Attribute attribute) {
    constexpr std::array<const char*, 6> kColors{"dummy", "red",    "green",
                                                 "blue",  "yellow", "purple"};
    const auto place = static_cast<size_t>(attribute);
    // Attribute 1 puts "red.png" in place of "dummy.png", each after the base. A value outside the
    // list keeps the dummy.
    pictures.emplace_back(base + "dummy.png",
                          base + kColors[place < kColors.size() ? place : 0] + ".png");
}

void color(RZSSTextureChangeData& pictures, const std::string& base, CharacterType type) {
    pictures.emplace_back(base + "dummy.png", base + twoDigits(static_cast<int>(type)) + ".png");
}

// What a character is, in this form or another.
struct Form {
    Attribute attribute;
    CharacterType type;
    CharacterType subType;
};

std::vector<Form> formsOf(const Battle& battle, const Actor& actor) {
    // The form in force comes first, so find() prefers it to the others, whose values are taken as
    // they stand in the deck.
    std::vector forms{Form{actor.attributeInForce(), typeInForce(battle.fieldOf(actor), actor),
                           subTypeInForce(battle.fieldOf(actor), actor)}};
    // Other forms count only where several characters share a place.
    for (const CharacterRecord& other : battle.deckOf(actor).childCharacters) {
        if (actor.isMultipleCharacter() && other.parentIndex == actor.originalSlotIndex) {
            forms.push_back({static_cast<Attribute>(other.attribute),
                             static_cast<CharacterType>(other.characterType),
                             static_cast<CharacterType>(other.subCharacterType)});
        }
    }
    return forms;
}

// The first of the character's forms that the skill strengthens in that respect.
template <class Value>
const Form* find(const std::vector<Form>& forms, Value Form::*what,
                 const std::vector<Value>& wanted) {
    // The result points into forms, so the caller must keep that vector for as long as it uses the
    // form.
    const auto found =
        std::ranges::find_if(forms, [&](const Form& form) { return contains(wanted, form.*what); });
    return found == forms.end() ? nullptr : &*found;
}

struct Ball {
    std::string file;
    RZSSTextureChangeData pictures;
};
// Of a skill that is about several things each has an ending of its own.
struct BallEndings {
    const char* attribute;
    const char* type;
    const char* subType;
};
// With these a type's ball for place 5 ends in "ball_move_05_01.ssd"; with the set below it ends
// in "ball_move_05_04.ssd".
constexpr BallEndings kInCutIn{"_03", "_01", "_02"};
constexpr BallEndings kAfterOwnAnimation{"_06", "_04", "_05"};

// They fly to the character's place in the party: the three in front come first. A partner's crew
// has no places on this screen.
std::vector<Ball> ballsOf(const Battle& battle, const Actor& actor, const ExceedReach& reach,
                          const BallEndings& endings) {
    std::vector<Ball> balls;
    if (actor.isPartners) {
        return balls;
    }
    const std::vector<Form> forms = formsOf(battle, actor);
    // Rows 1 to 3 of column 1 are places 1 to 3; row 2 of column 2 is place 5.
    const int place = 3 * (actor.transform.column - 1) + actor.transform.row;
    const auto add = [&](const std::string& prefix, const std::string& ending, auto value) {
        RZSSTextureChangeData pictures;
        // Settled at compile time by the type of the value: an attribute colours two pictures, a
        // type only one.
        if constexpr (std::is_same_v<decltype(value), Attribute>) {
            color(pictures, kAttributeArt + "icon_small_", value);
            color(pictures, kAttributeArt + "ellipse_", value);
        } else {
            color(pictures, "type" + kCommon + "controller_typeicon_cho_", value);
        }
        balls.push_back(
            {prefix + kCommon + "cutin_ball_move_" + twoDigits(place) + ending + ".ssd", pictures});
    };
    switch (reach.kind) {
    // For one attribute or one type the character isn't tested here: fellows have been through
    // exceedFellows() already, and the user gets a ball whether he matches or not. The list must
    // not be empty, because of front().
    case ExceedKind::Attribute: add("attribute", "", reach.attributes.front()); break;
    case ExceedKind::Type: {
        const CharacterType type = reach.types.front();
        const auto form = std::ranges::find_if(
            forms, [type](const Form& each) { return each.type == type || each.subType == type; });
        // For type 3, a form with type 1 and subtype 3 gives "_02", one with type 3 gives "_01".
        // Without a match it is "_01" too.
        const bool isSub = form != forms.end() && form->type != type;
        add("type", isSub ? "_02" : "_01", type);
        break;
    }
    default:
        // Up to three balls, one for each respect that matches. The colour is that of the form
        // that matched, which needn't be the one in force.
        if (const Form* form = find(forms, &Form::attribute, reach.attributes)) {
            add("ex", endings.attribute, form->attribute);
        }
        if (const Form* form = find(forms, &Form::type, reach.types)) {
            add("ex", endings.type, form->type);
        }
        if (const Form* form = find(forms, &Form::subType, reach.types)) {
            add("ex", endings.subType, form->subType);
        }
        break;
    }
    return balls;
}

void addBalls(CutInLook& look, const Battle& battle, const Actor& actor, const ExceedReach& reach) {
    for (Ball& ball : ballsOf(battle, actor, reach, kInCutIn)) {
        // isLast makes the cut-in wait for the balls: while one is visible, CutInParts::isOver()
        // goes by it and not by the animation.
        look.layers.push_back({.file = std::move(ball.file),
                               .pictures = std::move(ball.pictures),
                               .depth = kBallDepth,
                               .from = kBallsMove,
                               .isLast = true});
    }
}

void addArt(CutInLook& look, const ExceedReach& reach) {
    // A skill about several things gets nothing here; addIcons() shows what it is about.
    if (reach.kind == ExceedKind::Type) {
        // The empty piece is for the picture that has only "dummy.png" after the prefix.
        for (const char* piece : {"title_txt_", "thunder_", "ribbon_", "ribbon_btm_", "ellipse_",
                                  "ef_bg_", "", "bg_thumb_"}) {
            color(look.pictures, kTypeArt + piece, reach.types.front());
        }
    } else if (reach.kind == ExceedKind::Attribute) {
        for (const char* piece :
             {"icon_large_", "icon_small_", "ellipse_", "ribbon_", "ribbon_btm_", "bg_thumb_"}) {
            color(look.pictures, kAttributeArt + piece, reach.attributes.front());
        }
    }
}

// One of those who are strengthened, in a slot of the picture.
void addFellow(CutInLook& look, const Battle& battle, const Actor& fellow, int slot,
               const ExceedReach& reach) {
    // Slots count from 0 and the names from 1, so slot 0 is "01".
    const std::string number = "0" + std::to_string(slot + 1);
    // Here the portrait takes the place of a picture in the animation itself. For the other kinds
    // it is a masked picture that moves with one of the animation's parts.
    if (reach.kind == ExceedKind::Multiple) {
        look.pictures.emplace_back("ex" + kCommon + "cutin_r_dummy_" + number + ".png",
                                   portraitOf(battle, fellow));
        return;
    }
    // Needs an entry for each slot, so it must grow along with kMostFellows in exceedCutIn().
    constexpr std::array<engine::Point, 5> kPlaces{
        {{48, 86}, {59, 84}, {54, 84}, {48, 84}, {48, 84}}};
    constexpr int kLargeSlots = 3;
    const std::string white = kAttributeArt + "r2_mask_white_" + number;
    look.pictures.emplace_back(white + "_dummy.png", white + ".png");
    // Slot 0 follows the part "mask_01_Null" and is hidden from "chara_mask_out" on. The place is
    // that of the portrait inside its mask, not on the screen.
    look.masked.push_back(
        {.file = portraitOf(battle, fellow, "f"),
         .path = {.parts = {"mask_" + number + "_Null"}, .until = "chara_mask_out"},
         .mask = kAttributeArt + "r2_mask_" + number + ".png",
         .place = kPlaces[static_cast<size_t>(slot)],
         .scale = slot < kLargeSlots ? 1.2f : 1.0f});
}

// What the skill is about, for one that is about several things.
void addIcons(CutInLook& look, const ExceedReach& reach) {
    // Attributes are numbered on after the types: type 3 is icon 03, attribute 2 is icon 10.
    constexpr int kTypes = 8;
    const auto add = [&look](int number) {
        look.layers.push_back(
            {.file = "ex" + kCommon + "cutin_iconpic_" + twoDigits(number) + ".ssd",
             .depth = 15,
             .from = "iconpic_start"});
    };
    if (reach.kind == ExceedKind::Multiple) {
        for (const CharacterType type : reach.types) {
            add(static_cast<int>(type));
        }
        for (const Attribute attribute : reach.attributes) {
            add(kTypes + static_cast<int>(attribute));
        }
    }
}

}  // namespace

// One match in attribute, type or subtype is enough, in any of an ally's forms. The pointers lead
// to the battle's own actors, so they hold only as long as those stay where they are.
std::vector<const Actor*> exceedFellows(const Battle& battle, const Actor& user,
                                        const ExceedReach& reach) {
    std::vector<const Actor*> fellows;
    battle.fieldOf(user).allies.each([&](const Actor& ally) {
        const std::vector<Form> forms = formsOf(battle, ally);
        if (&ally != &user &&
            (find(forms, &Form::attribute, reach.attributes) ||
             find(forms, &Form::type, reach.types) || find(forms, &Form::subType, reach.types))) {
            fellows.push_back(&ally);
        }
    });
    // By id, so which five get a slot in the cut-in doesn't depend on their places in the party.
    std::ranges::sort(fellows, {},
                      [](const Actor* fellow) { return fellow->parameter.userCharacterId; });
    return fellows;
}

CutInLook exceedCutIn(const Battle& battle, const Actor& user) {
    constexpr size_t kMostFellows = 5;
    const ExceedReach reach = exceedReachOf(user);
    const bool isMultiple = reach.kind == ExceedKind::Multiple;
    const std::string prefix = (isMultiple                       ? "ex"
                                : reach.kind == ExceedKind::Type ? "type"
                                                                 : "attribute") +
                               kCommon;
    // CutInParts seeks the mark of lowersMusicUntil in the layers' own animations, not in the
    // front one, so a layer has to carry it.
    CutInLook look{
        .file = prefix + "cutin_front.ssd",
        .pictures = {{(isMultiple ? prefix + "cutin_" : kAttributeArt) + "c1_dummy.png",
                      "character_" + user.fileKey() + "_c1.png"}},
        .layers = {{.file = prefix + "cutin_back.ssd", .depth = -20, .restsFrom = kBallsMove}},
        .voice = isMultiple                       ? user.exceedMultipleVoice
                 : reach.kind == ExceedKind::Type ? user.exceedTypeVoice
                                                  : user.exceedAttributeVoice,
        .voiceMark = "chara_voice_start",
        .lowersMusicUntil = "icon_roop_start",
        .skipTo = "chara_voice_start",
        .skipsToEnd = true};
    addArt(look, reach);
    addBalls(look, battle, user, reach);
    std::vector<const Actor*> fellows = exceedFellows(battle, user, reach);
    // min() keeps resize() from filling up with null pointers. A sixth fellow gets neither a
    // portrait nor balls in the cut-in.
    fellows.resize(std::min(fellows.size(), kMostFellows));
    for (size_t i = 0; i < fellows.size(); ++i) {
        addFellow(look, battle, *fellows[i], static_cast<int>(i), reach);
        addBalls(look, battle, *fellows[i], reach);
    }
    addIcons(look, reach);
    return look;
}

void showExceedBalls(BattleRun& run, const Actor& user) {
    const ExceedReach reach = exceedReachOf(user);
    // ballsOf() tests for a match only with this kind. With the others it would give balls to
    // allies whom the skill doesn't strengthen.
    if (reach.kind != ExceedKind::Multiple) {
        return;
    }
    // The user isn't left out, and there is no limit of five. An ally who matches in nothing gets
    // no balls.
    run.battle->fieldOf(user).allies.each([&](const Actor& ally) {
        for (const Ball& ball : ballsOf(*run.battle, ally, reach, kAfterOwnAnimation)) {
            run.elements
                ->add<Effect>(ball.file, UtilityForKorvel::getGameWindowCenter(),
                              ScreenDepth::CutIn, ball.pictures)
                ->hold(Wait::Skill);
        }
    });
}

}  // namespace Quest
