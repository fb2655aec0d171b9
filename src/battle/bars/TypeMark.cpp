/*
 * Draws one type icon of a member on its chip and keeps it in step with the battle. Each update()
 * asks for the type in force, rebuilds the icon when that differs from the last one, and then
 * adds, advances or removes two animations: the glow of an exceeded type and the sign of a changed
 * one.
 */
#include "battle/bars/TypeMark.h"

#include <algorithm>

#include "battle/actors/Battle.h"
#include "battle/rules/States.h"
#include "engine/Sprite.h"
#include "ui/elements/Parts.h"

namespace Quest {
namespace {

const std::string kFile = "type_supernaturalization_activate_controller_typeicon_";
constexpr int kTypeDepth = 31;
constexpr int kTypesWithPicture = 8;

engine::Point placeOf(TypeMark::Of kind) {
    return kind == TypeMark::Of::Main ? engine::Point{128, 10} : engine::Point{142, 13};
}

bool isNumbered(CharacterType type) {
    const int number = static_cast<int>(type);
    return number >= 1 && number <= kTypesWithPicture;
}

// The leading zero is fixed, so this suits single digits: 3 gives "03.png".
std::string typeNumberOf(CharacterType type) {
    return "0" + std::to_string(static_cast<int>(type)) + ".png";
}

}  // namespace

void TypeMark::build() {
    removePart(m_icon);
    // The glow gets its picture only when it is created, so a new type needs a new glow; update()
    // adds it again in the same tick if it is due.
    removePart(m_glow);
    if (m_type != CharacterType::None) {
        m_icon =
            addPicture(m_chip, kFile + (isNumbered(m_type) ? typeNumberOf(m_type) : "others.png"),
                       placeOf(m_kind), kTypeDepth);
        m_icon->setColor(m_color);
    }
}

void TypeMark::update(const BattleField& field, const Actor& actor) {
    const bool isMain = m_kind == Of::Main;
    const CharacterType type = isMain ? typeInForce(field, actor) : subTypeInForce(field, actor);
    if (type != m_type) {
        m_type = type;
        build();
    }
    // Adds the player when it is first needed, advances it on each call while it is shown, and
    // removes it otherwise.
    const auto show = [this](RZSSPlayer*& player, bool isShown, const std::string& file, int depth,
                             const RZSSTextureChangeData& changes) {
        if (!isShown) {
            removePart(player);
        } else if (!player) {
            player = addAnimation(m_chip, file, 0, placeOf(m_kind), depth, changes);
            setColor(m_color);
        }
        if (player) {
            player->next();
        }
    };
    const bool isExceeding = isNumbered(type) && std::ranges::count(field.status.exceedTypes, type);
    show(m_glow, isExceeding, kFile + "loop.ssd", kTypeDepth,
         {{kFile + "cho_dummy.png", kFile + "cho_" + typeNumberOf(type)}});
    const CharacterParameter& own = actor.parameter;
    show(m_change, type != (isMain ? own.characterType : own.subCharacterType),
         "controller_icon_249_skill_1.ssd", 55, {});
}

void TypeMark::setColor(const engine::Color3& color) {
    // Kept so that an icon or glow created later gets the same colour.
    m_color = color;
    if (m_icon) {
        m_icon->setColor(color);
    }
    if (m_glow) {
        m_glow->setColor(color);
    }
}

}  // namespace Quest
