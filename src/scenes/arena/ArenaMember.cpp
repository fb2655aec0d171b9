/*
 * Builds a crew member's place out of a frame, an icon and, in the large form, a cost and four
 * figures. Tables turn the kind of arena and the number of the place into layouts, and the
 * factories then put the parts together: the frame first, since the figures hang on it, then the
 * icon as a child of the node itself. Small and secret places share addSmall() and have no
 * figures. An empty DeckCharacter is allowed everywhere; it gets the icon of "nobody" and no marks
 * of growth.
 */
#include "scenes/arena/ArenaMember.h"

#include "data/arena/ArenaRules.h"
#include "data/character/CharacterDataDetail.h"
#include "data/character/CharacterDataFactory.h"
#include "data/character/EventCharacterBoosts.h"
#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "text/zurovez_eraro_deck_edit.h"
#include "ui/arena/ArenaNumber.h"
#include "ui/character/CharacterStatusParts.h"
#include "ui/character/RZCharacterIconSprite.h"
#include "ui/label/RZLabelAtlas.h"
#include "ui/layout/zurovez_eraro_deck_edit_scene.h"
#include "ui/layout/zurovez_eraro_gp_deck_edit_scene.h"
#include "ui/util/UtilityForCharacter.h"
#include "ui/util/UtilityForLayout.h"

using namespace rzlayout::zurovez_eraro_deck_edit_scene;
using engine::Node;
using engine::Point;
using engine::Sprite;
using rzlayout::Layout;
using UtilityForLayout::createSpriteFromRZLayout;

namespace gp = rzlayout::zurovez_eraro_gp_deck_edit_scene;
namespace text = rzresource::zurovez_eraro_deck_edit;

namespace {

// Holds references, so the layouts must live as long as the static tables made of them.
struct Place {
    const Layout& frame;
    const Layout& icon;
};

// Places 0 to 4 are the main ones, 5 to 7 the reserves, in the order of the deck. The number isn't
// checked, so callers must stay within ArenaDeck::PLACES. The event has frames of its own but
// shares the icons' layouts.
const Place& placeOf(ArenaKind kind, int place) {
    static const Place usual[ArenaDeck::PLACES] = {
        {P_MAIN_CHARA_1_ICON_FRAME, N_MAIN_CHARA_1_ICON},
        {P_MAIN_CHARA_2_ICON_FRAME, N_MAIN_CHARA_2_ICON},
        {P_MAIN_CHARA_3_ICON_FRAME, N_MAIN_CHARA_3_ICON},
        {P_MAIN_CHARA_4_ICON_FRAME, N_MAIN_CHARA_4_ICON},
        {P_MAIN_CHARA_5_ICON_FRAME, N_MAIN_CHARA_5_ICON},
        {P_SUB_CHARA_1_ICON_FRAME, N_SUB_CHARA_1_ICON},
        {P_SUB_CHARA_2_ICON_FRAME, N_SUB_CHARA_2_ICON},
        {P_SUB_CHARA_3_ICON_FRAME, N_SUB_CHARA_3_ICON},
    };
    static const Place ofEvent[ArenaDeck::PLACES] = {
        {P_AR_MAIN_CHARA_1_ICON_FRAME, N_MAIN_CHARA_1_ICON},
        {P_AR_MAIN_CHARA_2_ICON_FRAME, N_MAIN_CHARA_2_ICON},
        {P_AR_MAIN_CHARA_3_ICON_FRAME, N_MAIN_CHARA_3_ICON},
        {P_AR_MAIN_CHARA_4_ICON_FRAME, N_MAIN_CHARA_4_ICON},
        {P_AR_MAIN_CHARA_5_ICON_FRAME, N_MAIN_CHARA_5_ICON},
        {P_AR_SUB_CHARA_1_ICON_FRAME, N_SUB_CHARA_1_ICON},
        {P_AR_SUB_CHARA_2_ICON_FRAME, N_SUB_CHARA_2_ICON},
        {P_AR_SUB_CHARA_3_ICON_FRAME, N_SUB_CHARA_3_ICON},
    };
    return kind == ArenaKind::AssaultRumble ? ofEvent[place] : usual[place];
}

// Three crews of eight follow each other, so valid places are 0 to 23. Place 10 is 8 + 2, the
// third main place of the second crew. A new row has to keep this order, as callers work out the
// number as crew times places plus place.
const Place& smallPlaceOf(int place) {
    static const Place places[] = {
        {gp::P_MAIN_CHARA_1_ICON_FRAME, gp::N_MAIN_CHARA_1_ICON},
        {gp::P_MAIN_CHARA_2_ICON_FRAME, gp::N_MAIN_CHARA_2_ICON},
        {gp::P_MAIN_CHARA_3_ICON_FRAME, gp::N_MAIN_CHARA_3_ICON},
        {gp::P_MAIN_CHARA_4_ICON_FRAME, gp::N_MAIN_CHARA_4_ICON},
        {gp::P_MAIN_CHARA_5_ICON_FRAME, gp::N_MAIN_CHARA_5_ICON},
        {gp::P_SUB_CHARA_1_ICON_FRAME, gp::N_SUB_CHARA_1_ICON},
        {gp::P_SUB_CHARA_2_ICON_FRAME, gp::N_SUB_CHARA_2_ICON},
        {gp::P_SUB_CHARA_3_ICON_FRAME, gp::N_SUB_CHARA_3_ICON},
        {gp::P_MAIN_CHARA2_1_ICON_FRAME, gp::N_MAIN_CHARA2_1_ICON},
        {gp::P_MAIN_CHARA2_2_ICON_FRAME, gp::N_MAIN_CHARA2_2_ICON},
        {gp::P_MAIN_CHARA2_3_ICON_FRAME, gp::N_MAIN_CHARA2_3_ICON},
        {gp::P_MAIN_CHARA2_4_ICON_FRAME, gp::N_MAIN_CHARA2_4_ICON},
        {gp::P_MAIN_CHARA2_5_ICON_FRAME, gp::N_MAIN_CHARA2_5_ICON},
        {gp::P_SUB_CHARA2_1_ICON_FRAME, gp::N_SUB_CHARA2_1_ICON},
        {gp::P_SUB_CHARA2_2_ICON_FRAME, gp::N_SUB_CHARA2_2_ICON},
        {gp::P_SUB_CHARA2_3_ICON_FRAME, gp::N_SUB_CHARA2_3_ICON},
        {gp::P_MAIN_CHARA3_1_ICON_FRAME, gp::N_MAIN_CHARA3_1_ICON},
        {gp::P_MAIN_CHARA3_2_ICON_FRAME, gp::N_MAIN_CHARA3_2_ICON},
        {gp::P_MAIN_CHARA3_3_ICON_FRAME, gp::N_MAIN_CHARA3_3_ICON},
        {gp::P_MAIN_CHARA3_4_ICON_FRAME, gp::N_MAIN_CHARA3_4_ICON},
        {gp::P_MAIN_CHARA3_5_ICON_FRAME, gp::N_MAIN_CHARA3_5_ICON},
        {gp::P_SUB_CHARA3_1_ICON_FRAME, gp::N_SUB_CHARA3_1_ICON},
        {gp::P_SUB_CHARA3_2_ICON_FRAME, gp::N_SUB_CHARA3_2_ICON},
        {gp::P_SUB_CHARA3_3_ICON_FRAME, gp::N_SUB_CHARA3_3_ICON},
    };
    return places[place];
}

// What stands on a frame. The layouts have it for the first place of a row.
struct Parts {
    // The other layouts are measured from this one, which makes them fit every frame of the row.
    const Layout& firstFrame;
    const Layout& background;
    const Layout& costBoard;
    const Layout& usualNames;
    const Layout& arenaNames;
    const Layout& cost;
    // Pointers, because an array can't hold references. Their order is that of the lines in
    // addFigures().
    const Layout* figures[4];
};

// The event brings its own frames and pictures, but its texts use the same layouts as the usual
// crews. Whoever moves a text there moves it for both.
const Parts& partsOf(ArenaKind kind, bool isMain) {
    static const Parts mainPlaces{P_MAIN_CHARA_1_ICON_FRAME,
                                  P_MAIN_CHARA_STATUS_BG,
                                  P_MAIN_CHARA_COST,
                                  P_MAIN_CHARA_BASIC_STATUS,
                                  P_MAIN_CHARA_PIRATES_STATUS,
                                  T_MAIN_CHARA_COST,
                                  {&T_MAIN_CHARA_STATUS_1, &T_MAIN_CHARA_STATUS_2,
                                   &T_MAIN_CHARA_STATUS_3, &T_MAIN_CHARA_STATUS_4}};
    static const Parts reserves{P_SUB_CHARA_1_ICON_FRAME,
                                P_SUB_CHARA_STATUS_BG,
                                P_SUB_CHARA_COST,
                                P_SUB_CHARA_BASIC_STATUS,
                                P_SUB_CHARA_PIRATES_STATUS,
                                T_SUB_CHARA_COST,
                                {&T_SUB_CHARA_STATUS_1, &T_SUB_CHARA_STATUS_2,
                                 &T_SUB_CHARA_STATUS_3, &T_SUB_CHARA_STATUS_4}};
    static const Parts eventMainPlaces{P_AR_MAIN_CHARA_1_ICON_FRAME,
                                       P_AR_MAIN_CHARA_STATUS_BG,
                                       P_AR_MAIN_CHARA_COST,
                                       P_AR_MAIN_CHARA_BASIC_STATUS,
                                       P_AR_MAIN_CHARA_PIRATES_STATUS,
                                       T_MAIN_CHARA_COST,
                                       {&T_MAIN_CHARA_STATUS_1, &T_MAIN_CHARA_STATUS_2,
                                        &T_MAIN_CHARA_STATUS_3, &T_MAIN_CHARA_STATUS_4}};
    static const Parts eventReserves{P_AR_SUB_CHARA_1_ICON_FRAME,
                                     P_AR_SUB_CHARA_STATUS_BG,
                                     P_AR_SUB_CHARA_COST,
                                     P_AR_SUB_CHARA_BASIC_STATUS,
                                     P_AR_SUB_CHARA_PIRATES_STATUS,
                                     T_SUB_CHARA_COST,
                                     {&T_SUB_CHARA_STATUS_1, &T_SUB_CHARA_STATUS_2,
                                      &T_SUB_CHARA_STATUS_3, &T_SUB_CHARA_STATUS_4}};
    if (kind == ArenaKind::AssaultRumble) {
        return isMain ? eventMainPlaces : eventReserves;
    }
    return isMain ? mainPlaces : reserves;
}

struct Figure {
    std::string text;
    FontCodes::FONT_COLOR color = FontCodes::FONT_COLOR_NORMAL;
    // Five digits don't fit in otherwise.
    bool canShrink = false;
};

// A dash stands for a skill that has no level or no highest level: 3 of 5 is written out, while 0
// of 5 and 3 of 0 both give "-".
std::string levelText(int level, int most) {
    return level > 0 && most > 0 ? formatText(text::CHARACTER_PARAM_LEVEL.get(), level, most) : "-";
}

// Writes one text into a frame. The place is given as on the screen, and the origin, the first
// frame's point, turns it into a place within the frame.
void addFigure(Node* frame, const Figure& figure, const rzresource::RZLabelAtlasResource& look,
               const Layout& place, const Point& origin) {
    constexpr size_t kDigits = 5;
    constexpr float kSmall = 0.9f;
    RZLabelAtlas* label = ArenaNumber{.look = look,
                                      .text = figure.text,
                                      .place = place,
                                      .color = figure.color,
                                      .origin = origin}
                              .addTo(frame);
    // Without a label there is nothing left to align or shrink.
    if (!label) {
        return;
    }
    // Their right end counts from the frame's own edge.
    label->setAlignment(place.getRect(), FontCodes::FONT_ALIGNMENT_RIGHT);
    // Counts the characters of the finished text. "9999" keeps its size and place; "12345" is
    // drawn at 0.9 and set anew, 20 to the right and 1 up from its layout's point, to make up for
    // the smaller scale.
    if (figure.canShrink && figure.text.size() >= kDigits) {
        label->setScale(kSmall);
        label->setPosition(place.getPointChangeOrigin(origin) + Point{20, 1});
    }
}

}  // namespace

// Only the mark of the arena's limit breaks is left to the caller; the others are asked for in any
// case.
void addGrowthMarks(RZCharacterIconSprite& icon, bool showsArenaLimitBreaks) {
    icon.addPlusNumber();
    icon.addTeamSkillCount();
    icon.addLimitBreakSequenceIcon();
    if (showsArenaLimitBreaks) {
        icon.addPiratesLimitBreakIcon();
    }
    icon.addPotentialSkillsLevelMaxFrame();
    icon.addCanExceedAttributeIcon();
    icon.addCanExceedTypeIcon();
    icon.addCanExceedMultipleIcon();
}

// Compares the same member's power without and with the rules: 1000 against 1200 is yellow, 1200
// against 1000 light blue, and equal values keep the normal colour.
FontCodes::FONT_COLOR getPowerColor(int plain, int withRules) {
    return plain < withRules   ? FontCodes::FONT_COLOR_YELLOW
           : plain > withRules ? FontCodes::FONT_COLOR_LIGHT_BLUE
                               : FontCodes::FONT_COLOR_NORMAL;
}

// The limit depends on the kind of arena, so the same crew may be red in one and normal in
// another.
FontCodes::FONT_COLOR getCostColor(const ArenaDeck& crew, ArenaKind kind) {
    return crew.isTooDear(kind) ? FontCodes::FONT_COLOR_RED : FontCodes::FONT_COLOR_NORMAL;
}

ArenaMember* ArenaMember::create(const DeckCharacter& member, ArenaKind kind, int place,
                                 const ArenaRules& rules, Figures figures) {
    ArenaMember* node = engine::make<ArenaMember>(member);
    if (node) {
        // The frame has to be there before addFigures(), which adds its pictures and numbers to
        // m_frame. The figures therefore move and scale with the frame, the icon doesn't.
        node->m_frame = createSpriteFromRZLayout(placeOf(kind, place).frame);
        node->addChild(node->m_frame);
        node->addFigures(kind, place, rules, figures);
        node->addIcon(placeOf(kind, place).icon, CharacterDataLite::BLANK_CHARACTER_ID);
    }
    return node;
}

ArenaMember* ArenaMember::createSmall(const DeckCharacter& member, int place,
                                      bool showsLimitBreaks) {
    ArenaMember* node = engine::make<ArenaMember>(member);
    if (node) {
        // An empty place shows the blank character's icon here, as in create().
        node->addSmall(place, CharacterDataLite::BLANK_CHARACTER_ID, showsLimitBreaks);
    }
    return node;
}

// Passes an empty member, so addIcon() takes the way for "nobody", with -1 instead of the blank
// character's id. It returns there before any marks, so the last argument of addSmall() has no
// effect.
ArenaMember* ArenaMember::createSecret(int place) {
    constexpr int kSecret = -1;
    ArenaMember* node = engine::make<ArenaMember>(DeckCharacter());
    if (node) {
        node->addSmall(place, kSecret, false);
    }
    return node;
}

void ArenaMember::addSmall(int place, int nobody, bool showsLimitBreaks) {
    constexpr float kScale = 0.6f;
    m_frame = createSpriteFromRZLayout(smallPlaceOf(place).frame);
    // Scales the frame alone. The icon is its sibling and not its child, so it follows only its
    // own layout.
    m_frame->setScale(kScale);
    addChild(m_frame);
    addIcon(smallPlaceOf(place).icon, nobody, showsLimitBreaks);
}

bool ArenaMember::init(const DeckCharacter& member) {
    // Kept before any part is built, since addFigures() and addIcon() both read it to tell a
    // member from an empty place.
    m_member = member;
    return Node::init();
}

void ArenaMember::addFigures(ArenaKind kind, int place, const ArenaRules& rules, Figures figures) {
    // An empty place shows the figures of the blank character, so the code below needs no second
    // way for it.
    const CharacterDataDetail& shown =
        m_member ? *m_member : CharacterDataFactory::getBlankCharacter();
    // The main places come first, so the number alone tells the row: 4 is still a main place, 5
    // the first reserve.
    const Parts& parts = partsOf(kind, place < ArenaDeck::MAIN_PLACES);
    // Parts are placed by their distance from the first frame. With that frame at x 100 and its
    // cost board at 130, the board keeps a distance of 30 on every frame of the row.
    const Point origin = parts.firstFrame.getPoint();
    const bool isUsual = figures == Figures::Usual;
    for (const Layout* const picture :
         {&parts.background, &parts.costBoard, isUsual ? &parts.usualNames : &parts.arenaNames}) {
        m_frame->addChild(createSpriteFromRZLayout(*picture, origin));
    }
    // Boosts count only for the attack and defence crews. In other kinds the cost stays in the
    // normal colour even for a boosted character.
    const bool isFavoured = (kind == ArenaKind::Attack || kind == ArenaKind::Defence) &&
                            EventCharacterBoosts::isBoostedInArena(shown.characterId);
    addFigure(m_frame,
              {formatText(text::CHARACTER_PARAM_COST.get(), getArenaCost(shown, kind)),
               isFavoured ? FontCodes::FONT_COLOR_YELLOW : FontCodes::FONT_COLOR_NORMAL},
              text::CHARACTER_PARAM_COST, parts.cost, origin);

    // Numbers may shrink unless told otherwise. Lines made without this helper keep the default of
    // Figure and stay at full size.
    const auto number = [](int value, bool canShrink = true) {
        return Figure{.text = formatText(text::CHARACTER_PARAM_NUM.get(), value),
                      .canShrink = canShrink};
    };
    const ArenaFigures own = getArenaFigures(shown);
    Figure lines[4];
    if (isUsual) {
        // The number shown is the power under the rules; the plain one serves only for the colour.
        // Health, attack and restoration are the member's own and don't take the rules into
        // account.
        const int power = rules.getCombatPower(shown);
        lines[0] = number(own.health);
        lines[1] = number(own.attackDamage);
        lines[2] = number(own.restoration);
        lines[3] = {std::to_string(power), getPowerColor(getCombatPower(shown), power)};
    } else {
        // Only the text is given, so levels have the normal colour and never shrink.
        lines[0] = {levelText(shown.piratesActiveSkillLevel, shown.piratesActiveSkillMaxLevel)};
        lines[1] = {levelText(shown.piratesPassiveSkillLevel, shown.piratesPassiveSkillMaxLevel)};
        lines[2] = number(own.defense, false);
        lines[3] = number(own.speed);
    }
    // Line i goes to layout i, so both lists must keep the same length and order.
    for (size_t i = 0; i < std::size(lines); ++i) {
        addFigure(m_frame, lines[i], text::CHARACTER_PARAM_NUM, *parts.figures[i], origin);
    }
}

// The id for "nobody" is used only without a member. In both cases m_icon is set, so getIcon()
// also works for an empty place.
void ArenaMember::addIcon(const Layout& place, int nobody, bool showsLimitBreaks) {
    m_icon = m_member ? UtilityForCharacter::createNormalCharacterIconSprite(*m_member, place)
                      : UtilityForCharacter::createNormalCharacterIconSprite(nobody, place);
    m_icon->setPosition(place.getCenterPoint());
    addChild(m_icon);
    // The styles and marks below describe a real member and would read an empty one.
    if (!m_member) {
        return;
    }
    m_icon->updateDisplayStyle(DISPLAY_STYLE_DEFAULT, true);
    addGrowthMarks(*m_icon, showsLimitBreaks);
    m_icon->showTypeIcon(true);
    m_icon->showStyleIcon(true);
    m_icon->selfUpdate();
}

// On the upper edge of the frame.
void ArenaMember::addLeaderMark() {
    Sprite* mark = UtilityForLayout::safeCreateForCCSprite(gp::P_LEADER_MARK.getFilename());
    // The box is in this node's space, where the mark is added too, and m_frame must already
    // exist. A frame from x 100 to 160 with its top at 300 puts the mark at 130, 300. The layout
    // lends only the picture's name, so the mark fits frames of either size.
    const engine::Rect frame = m_frame->getBoundingBox();
    mark->setPosition({frame.midX(), frame.maxY()});
    addChild(mark);
}
