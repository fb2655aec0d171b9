/*
 * Builds one page of the evolution screen: a preview of the evolved character, his skill slots,
 * the materials and the price. The preview is computed first, because the parts that show the
 * result read it, and the rest is laid out once at the places in rzlayout::evolution. Touch areas
 * go into the ScrolledButtons of the caller, and their handlers pass a tap on through the Events
 * callbacks. These handlers capture the page, so they may run only while it lives.
 */
#include "scenes/growth/EvolutionPage.h"

#include "data/character/CharacterDataManager.h"
#include "data/character/CharacterGrowth.h"
#include "data/character/CharacterSale.h"
#include "data/character/HighestForm.h"
#include "data/character/LevelMark.h"
#include "data/character/VersusForms.h"
#include "data/growth/EvolutionPreview.h"
#include "db/models/Rows.h"
#include "db/models/master/character/MstEvolutionModel.h"
#include "db/models/master/character/MstMaterialGuideModel.h"
#include "db/models/user/UserCharacterDictionaryModel.h"
#include "db/user/UserCharacter.h"
#include "engine/Sprite.h"
#include "scenes/growth/MaterialGuidePopup.h"
#include "sound/SoundManager.h"
#include "text/evolution_confirm.h"
#include "ui/character/RZCharacterIconSprite.h"
#include "ui/character/SkillSlots.h"
#include "ui/label/RZLabelAtlas.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/layout/evolution.h"
#include "ui/util/NodeTree.h"
#include "ui/util/UtilityForCharacter.h"
#include "ui/util/UtilityForLayout.h"

using namespace rzlayout::evolution;
using engine::Point;
using engine::Sprite;
using Model = MstEvolutionModel;
using rzlayout::Layout;
using UtilityForKorvel::addChildAt;
namespace text = rzresource::evolution_confirm;

namespace {

// Adds up quantities instead of counting rows, since one row can stand for several units: rows of
// 1, 1 and 3 give 5, and no row gives 0.
int countUnits(int characterId) {
    using korveldb::UserCharacter;
    int count = 0;
    for (const int quantity : findRows<UserCharacter>(UserCharacter::CharacterId == characterId)
                                  .all(&UserCharacter::quantity)) {
        count += quantity;
    }
    return count;
}

}  // namespace

EvolutionPage* EvolutionPage::create(const Record& base, const EvolutionPattern& pattern,
                                     const Events& events, ScrolledButtons& buttons) {
    return engine::make<EvolutionPage>(base, pattern, events, buttons);
}

bool EvolutionPage::init(const Record& base, const EvolutionPattern& pattern, const Events& events,
                         ScrolledButtons& buttons) {
    if (!DetailBoard::init(Asked())) {
        return false;
    }
    // The callbacks are copied, as the handlers run after init has returned and the caller's
    // struct may be gone by then. The buttons are kept by address only, so they have to outlive
    // their use by this page.
    m_events = events;
    m_buttons = &buttons;
    // Has to come before addResult and addSlots, which both dereference m_after.
    m_after = createEvolutionPreview(*base, pattern);
    addResult(*base, pattern);
    addSlots();
    addPicture(pattern.evolutionType == Model::EVOLUTION_TYPE_SUPER ? SUPER_EVOLUTION_MATERIAL_BOX
                                                                    : MATERIAL_BOX);
    for (size_t slot = 0; slot < pattern.materials.size(); ++slot) {
        addMaterial(slot, pattern.materials[slot]);
    }
    // The price is worked out from the base as he is now, not from the preview.
    addChild(RZLabelTTF::createWithLayout(
        formatText(text::NEEDED_MONEY.get(), static_cast<int>(getEvolutionCost(pattern, *base))),
        NEED_REDIZ));
    return true;
}

// Takes a value from the preview where the evolution settles it, and from the base where it does
// not. The four status numbers appear for a normal evolution only; the other types get a different
// background and no numbers.
void EvolutionPage::addResult(const CharacterDataDetail& base, const EvolutionPattern& pattern) {
    constexpr Point kRaised{0, 2};
    const CharacterDataDetail& after = *m_after;
    const bool isNormal = pattern.evolutionType == Model::EVOLUTION_TYPE_NOMAL;
    const bool isSuper = pattern.evolutionType == Model::EVOLUTION_TYPE_SUPER;
    addChildAt(this, UtilityForCharacter::createCroppingCharacterEntireSprite(after.characterId),
               RESULT_CHARACTER_ICON.getCenterPoint());
    addPicture(isNormal ? RESULT_STATUS_BACKGROUND : RESULT_STATUS_BACKGROUND_QUESTION);
    // Only a normal evolution changes the level.
    const LevelMark mark = isNormal ? LevelMark::Number : getLevelMark(base);
    if (mark == LevelMark::Number) {
        addNumber(text::LEVEL, isNormal ? after.level : base.level, RESULT_CHARA_LV, kRaised);
    } else {
        addPicture(mark == LevelMark::Highest ? RESULT_CHARA_LV_MAX
                                              : RESULT_CHARA_LV_MAX_LEVEL_LIMIT_BREAK);
    }
    // An id of 0 or less means that there is no ability. This is tested first, since the ability
    // level says nothing in that case.
    if (after.abilityId <= 0) {
        addPicture(RESULT_CHARA_SKILL_NONE);
    } else if (isAbilityMaxLevel(after)) {
        // A maximum of 0 is shut out, because a gain of 0 would otherwise count as having reached
        // it. With a maximum of 3, a gain of 2 shows the plain picture for a full skill, and a
        // gain of 3 the one for the shortest turn.
        const bool isShortest = base.limitBreakMaxSkillInterval != 0 &&
                                base.limitBreakAbilityTurnPlus >= base.limitBreakMaxSkillInterval;
        addPicture(isShortest ? RESULT_CHARA_SKILL_TURN_SHORTEST : RESULT_CHARA_SKILL_MAX);
    } else {
        addNumber(text::SKILL_LEVEL, after.abilityLevel, RESULT_CHARA_SKILL_LV, kRaised);
    }
    // Each row holds a condition, the picture for when it is met and the one for when it is not.
    // Outside a normal evolution a member skill of the base is enough. A support skill counts from
    // level 1 on, and front() is read only after hasSupportSkill() has said yes, so the order of
    // that test matters.
    const std::tuple<bool, const Layout&, const Layout&> skills[] = {
        {after.leaderSkill.has_value(), RESULT_CAPTAIN_SKILL, RESULT_CAPTAIN_SKILL_FALSE},
        {after.abilityId > 0, RESULT_ABILITY_TRUE, RESULT_ABILITY_FALSE},
        {after.hasMemberSkill() || (!isNormal && base.hasMemberSkill()), RESULT_MEMBER_SKILL,
         RESULT_MEMBER_SKILL_FALSE},
        {after.hasSupportSkill() && after.supportSkills.front().level > 0, RESULT_SUPPORT_SKILL,
         RESULT_SUPPORT_SKILL_FALSE},
    };
    for (const auto& [has, there, missing] : skills) {
        addPicture(has ? there : missing);
    }
    if (isNormal) {
        addNumber(text::HEALTH, after.health, RESULT_CHARA_HEALTH, kRaised);
        addNumber(text::RESTORATION, after.restoration, RESULT_CHARA_RESTORATION, kRaised);
        addNumber(text::ATTACK, after.attackDamage, RESULT_CHARA_ATTACK, kRaised);
        addNumber(text::COMBO, after.comboNum, RESULT_CHARA_COMBO, kRaised);
    }
    // Without an icon for the attribute the place stays empty.
    if (Sprite* attribute = UtilityForCharacter::createCharacterAttributeIcon(after.attribute)) {
        addChildAt(this, attribute, ATTRIBUTE_ICON.getCenterPoint());
    }
    // The cost label becomes a child of this picture, so its place is relative to the picture and
    // one label layout serves both kinds.
    Sprite* cost =
        addPicture(isSuper ? RESULT_SUPER_EVOLUTION_CHARACTER_COST : RESULT_CHARACTER_COST);
    // When the costs differ there is no single number to show, so a dash takes its place.
    const std::string number =
        VersusForms::haveDifferentCosts(after) ? "-" : std::to_string(after.cost);
    RZLabelAtlas* label = RZLabelAtlas::create(number, RZLabelAtlas::FONT_TYPE_NUMBER_20);
    addChildAt(cost, label, RESULT_CHARACTER_COST_LABEL.getCenterPoint());
    if (!UserCharacterDictionaryModel::IsExistsByCharacterId(after.characterId)) {
        addPicture(RESULT_CHARA_NEW_MARK);
    }
    // An empty node has no size of its own, so it gets that of the layout's rectangle to be a
    // touch area over the details. The tap hands out the shared record, which can therefore
    // outlive the page.
    engine::Node* const look = engine::Node::create();
    look->setContentSize(RESULT_DETAIL.getRect().size());
    addChildAt(this, look, RESULT_DETAIL.getCenterPoint());
    m_buttons->add(look, {}, 0, [this] { m_events.lookAtResult(m_after); });
}

void EvolutionPage::addSlots() {
    // The final form is looked up by the id after the evolution, so the slots are judged by the
    // new character and not by the base.
    const ShownCharacter shown(m_after, 0, createCharacterFinalReinforce(m_after->characterId));
    const auto potential = getPotentialSkillSlots(shown);
    const auto addRow = [this](const std::vector<SkillSlot>& slots, const Layout& frame,
                               float scale, float width) {
        Point place = frame.getCenterPoint();
        place.x -= width * static_cast<float>(std::ssize(slots) - 1);
        for (const SkillSlot& slot : slots) {
            addPicture(slot.frame, place)->setScale(scale);
            // A slot without an icon still shows its bare frame.
            if (!slot.icon.empty()) {
                Sprite* icon = addPicture(slot.icon, place);
                icon->setScale(scale);
                icon->setColor(slot.isLocked ? engine::Color3{128, 128, 128}
                                             : engine::Color3{255, 255, 255});
            }
            // Stands outside the test for the icon, so that a locked slot without one gets its
            // lock as well.
            if (slot.isLocked) {
                addPicture("character_detail_icon_lock_ability.png", place + Point{5, 5})
                    ->setScale(scale);
            }
            place.x += width;
        }
    };
    constexpr float kSmall = 0.5f;
    constexpr float kLarge = 0.7f;
    // Without potential skills the team skills have the space to themselves and are drawn at 0.7.
    // Otherwise both rows shrink to 0.5 and the team skills move to another starting frame.
    if (potential.empty()) {
        addRow(getTeamSkillSlots(shown), TEAMSKILL_ICON_FRAME_1, kLarge, 21);
    } else {
        addRow(getTeamSkillSlots(shown), TEAMSKILL_ICON_FRAME_WITH_POTENTIAL_1, kSmall, 17);
        addRow(potential, POTENTIALSKILL_ICON_FRAME_1, kSmall, 17);
    }
}

// A material with a character behind it shows his marks and opens his details on a tap. One
// without is blacked out, and may get a button that leads to where it can be had.
void EvolutionPage::addMaterial(size_t slot, const EvolutionPattern::Material& material) {
    const std::pair<const Layout&, const Layout&> places[] = {{MATERIAL_1, MATERIAL_1_COUNT},
                                                              {MATERIAL_2, MATERIAL_2_COUNT},
                                                              {MATERIAL_3, MATERIAL_3_COUNT},
                                                              {MATERIAL_4, MATERIAL_4_COUNT},
                                                              {MATERIAL_5, MATERIAL_5_COUNT}};
    // There are five places, for slots 0 to 4. A sixth material would arrive as slot 5 and is not
    // drawn.
    if (slot >= std::size(places)) {
        return;
    }
    const auto& [place, countPlace] = places[slot];
    const auto& character = material.character;
    RZCharacterIconSprite* icon =
        UtilityForCharacter::createNormalCharacterIconSprite(material.characterId);
    // Leaves before the count is added, so a material without an icon shows no number either.
    if (!icon) {
        return;
    }
    if (character) {
        icon->addVersusIcon(character->hasVersusChildCharacters);
        icon->addPlusNumber(character->getTotalPlus());
        icon->addTeamSkillCount(static_cast<int>(character->optionSkills.size()));
        icon->setFavorite(character->isFavorite());
        if (isInUse(*character)) {
            icon->used();
        }
    } else {
        icon->blackOutCantEvolution();
    }
    addChildAt(this, icon, place.getCenterPoint());
    if (character) {
        // The handler holds a copy of character, although the name is a reference here, because
        // the pattern belongs to the caller and may be gone when the tap comes.
        m_buttons->add(icon, {}, 0, [this, character] { m_events.lookAt(*character); });
    }
    using Guide = MstMaterialGuideMaterialModel;
    // Only a missing material is guided to, and an entry under either of the two content types is
    // enough.
    const bool isGuided =
        !character && (MstMaterialGuideModel::isExistMaterialCategoryModel(
                           Guide::CONTENT_TYPE_CHARACTER, material.characterId) ||
                       MstMaterialGuideModel::isExistMaterialCategoryModel(
                           Guide::CONTENT_TYPE_SUPER_EVOLUTION_MATERIAL, material.characterId));
    // Counts the units with this id whether they are in use or not, so it tells how many are
    // owned, not how many are free.
    addChild(RZLabelTTF::createWithLayout(
        formatText(text::POSSESSION_COUNT.get(), countUnits(material.characterId)), countPlace));
    if (isGuided) {
        // Taken away from the centre of the icon: with the icon at y 100 the button lies at y 62.
        constexpr Point kBelow{0, 38};
        engine::Node* const get =
            addPicture("UI_CharacterCommon_btn_get.png", place.getCenterPoint() - kBelow);
        m_buttons->add(get, [this, id = material.characterId] {
            SoundManager::playTapSE();
            m_events.guide(id);
        });
    }
}
