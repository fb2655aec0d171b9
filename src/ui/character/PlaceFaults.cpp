/*
 * Turns the reason why a character can't take a place into what is seen: a mark on its icon and,
 * for some reasons, a balloon beside it that fades away. Both functions look the fault up in one
 * table, so a new fault needs just a row there. A fault without a row gets neither.
 */
#include "ui/character/PlaceFaults.h"

#include <algorithm>

#include "engine/Actions.h"
#include "engine/Sprite.h"
#include "ui/animation/UIAnimation.h"
#include "ui/character/RZCharacterIconSprite.h"
#include "ui/layout/character_decoration.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/UtilityForLayout.h"

using Icon = RZCharacterIconSprite;
using namespace rzlayout::character_decoration;

namespace {

// left and right are set together or not at all: createBalloon tests left only and then may use
// either.
struct Look {
    PlaceFault fault;
    void (*mark)(Icon& icon);
    // The balloon beside icons on the left and on the right of the screen.
    const rzlayout::Layout* left = nullptr;
    const rzlayout::Layout* right = nullptr;
};

void darken(Icon& icon) {
    icon.blackOutCantEvolution();
}

void darkenMore(Icon& icon) {
    icon.blackOutNoEvolution();
}

// The lambdas capture nothing, which lets them be plain function pointers. The order of the rows
// has no meaning, but the first row of a fault is the one that counts.
const Look kLooks[] = {
    {PlaceFault::Banned, [](Icon& icon) { icon.setMark(IconMark::Exclamation); }},
    {PlaceFault::InThisCrew, [](Icon& icon) { icon.used(); }},
    {PlaceFault::InOtherCrew, [](Icon& icon) { icon.used(); }, &SAME_CHARACTER_L,
     &SAME_CHARACTER_R},
    {PlaceFault::TooCommon, darken},
    {PlaceFault::SameCharacter, darken, &SAME_CHARACTER_L, &SAME_CHARACTER_R},
    {PlaceFault::NoFighter, darken, &SKILL_BOOK_L, &SKILL_BOOK_R},
    {PlaceFault::CoopLocked, darken},
    {PlaceFault::NoSupportSkill, darkenMore, &NOT_HAVE_SUPPORT_SKILL_L, &NOT_HAVE_SUPPORT_SKILL_R},
    {PlaceFault::SupportSkillAtZero, darkenMore, &UNAVAILABLE_SUPPORT_SKILL_L,
     &UNAVAILABLE_SUPPORT_SKILL_R},
    {PlaceFault::NotSupported, darken, &NOT_SUPPORTED_L, &NOT_SUPPORTED_R},
    {PlaceFault::NoLeaderAbility, darken},
    {PlaceFault::TooDear, [](Icon& icon) { icon.costOver(); }},
};

const Look* find(PlaceFault fault) {
    const auto* const found = std::ranges::find(kLooks, fault, &Look::fault);
    return found == std::end(kLooks) ? nullptr : found;
}

}  // namespace

void PlaceFaults::mark(Icon& icon, PlaceFault fault) {
    if (const Look* const look = find(fault)) {
        look->mark(icon);
    }
}

// The icon must already stand in its final place, since its position is read once and the balloon
// doesn't follow it. The caller has to add the balloon to a parent.
engine::Node* PlaceFaults::createBalloon(const Icon& icon, PlaceFault fault) {
    constexpr float kShown = 1.5f;
    const Look* const look = find(fault);
    if (!look || !look->left) {
        return nullptr;
    }
    const engine::Size size = icon.getContentSize();
    // The middle of the icon decides the side. On a screen 320 wide the border is at 192, so an
    // icon 60 wide at 150, with its middle at 180, still counts as left.
    const engine::Point corner = icon.convertToWorldSpace({0, 0});
    // The records are relative to the lower left corner of an icon at the top of the screen.
    const rzlayout::Layout& picture =
        corner.x + size.width / 2 < UtilityForKorvel::getWinSize().width * 0.6f ? *look->left
                                                                                : *look->right;
    // With a screen 480 high and an icon 60 high, the records count from {0, 420}. For an icon at
    // {130, 300} this passes {-130, 120}, the way from this icon to that corner.
    engine::Sprite* balloon = UtilityForLayout::createSpriteFromRZLayout(
        picture, engine::Point{0, UtilityForKorvel::getWinSize().height - size.height} - corner);
    // Unseen at first, so that the fade begins from nothing.
    balloon->setOpacity(0);
    // The balloon leaves its parent at the end, so a caller must not use a kept pointer after
    // that.
    UIAnimation::fadeInOut(
        balloon, engine::Call::create([balloon] { balloon->removeFromParent(); }), kShown);
    return balloon;
}
