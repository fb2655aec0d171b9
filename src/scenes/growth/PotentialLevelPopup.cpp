/*
 * Builds the popup in which a limited number of points is spread over a character's potential
 * skills. Each skill gets a slider, which PointsLeft follows; its update() counts what is left and
 * limits how far the sliders may still rise. The sliders are matched to the skills by index, so
 * both lists must keep the same order. On yes, the chosen levels are turned into a map by skill id
 * and handed to the callback.
 */
#include "scenes/growth/PotentialLevelPopup.h"

#include "db/models/Rows.h"
#include "db/models/master/character/MstPotentialSkillGroupModel.h"
#include "db/models/master/character/MstPotentialSkillModel.h"
#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "text/reinforce_confirm.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/layout/reinforce_confirm_scene.h"
#include "ui/util/NodeTree.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZSliderPopupItem.h"

using engine::Node;
using engine::Sprite;
using UtilityForKorvel::addChildAt;
namespace text = rzresource::reinforce_confirm;

namespace {

// The points that are left, which the sliders share.
class PointsLeft : public Node {
public:
    bool init(const PotentialLevels& levels) {
        if (!Node::init()) {
            return false;
        }
        m_levels = levels;
        Sprite* frame =
            UtilityForLayout::safeCreateForCCSprite("character_detail_frame_potential_window.png");
        const engine::Size size = frame->getContentSize();
        setContentSize(size);
        addChildAt(this, frame, {size.width / 2, size.height / 2});
        addChildAt(this,
                   RZLabelTTF::createNormalFont(text::POTENTIAL_SELECT_REMAINING,
                                                FontCodes::FONT_PATTERN_12),
                   {27, size.height / 2});
        // Empty until the first update(), which needs the sliders.
        m_left = RZLabelTTF::createWithColor("", FontCodes::FONT_PATTERN_12,
                                             FontCodes::FONT_COLOR_ORANGE);
        addChildAt(this, m_left, {56, size.height / 2});
        scheduleUpdate();
        return true;
    }
    using Node::init;

    // Call it once per skill, in the order of the skills: update() and the popup's answer pair the
    // two by position.
    void follow(RZSliderPopupItem* slider) { m_sliders.push_back(slider); }
    std::vector<int> getLevels() const {
        std::vector<int> levels;
        for (const auto& slider : m_sliders) {
            levels.push_back(slider->getSettingQuantity());
        }
        return levels;
    }

    // Recounts from the starting levels instead of keeping a running sum, so moving a slider back
    // frees its points. With 3 points and skills at 2 and 4, sliders at 4 and 4 leave 3 - 2 - 0 =
    // 1.
    void update(float) override {
        const std::vector<int> levels = getLevels();
        int left = m_levels.points;
        for (size_t i = 0; i < levels.size(); ++i) {
            left -= levels[i] - m_levels.skills[i].level;
        }
        for (const auto& slider : m_sliders) {
            RZSlider* bar = slider->getSlider()->getSlider();
            // The points are shared, so a move on one slider changes what the others may do. A
            // slider whose minimum equals its maximum has no room and stays disabled even while
            // points are left.
            bar->setIncreaseEnabled(left > 0 && bar->getMinimumValue() < bar->getMaximumValue());
            // A negative rest is passed as 0 here, while the label below prints it unchanged.
            bar->setIncreaseDisabledValue(static_cast<float>(std::max(left, 0)));
        }
        m_left->setString(std::to_string(left));
    }

private:
    // Holds the levels before the popup, against which spent points are counted.
    PotentialLevels m_levels;
    std::vector<engine::Ref<RZSliderPopupItem>> m_sliders;  // in the same popup
    RZLabelTTF* m_left = nullptr;                           // a child
};

RZSliderPopupItem* createSlider(const PotentialLevels::Skill& skill) {
    using Group = MstPotentialSkillGroupModel;
    constexpr engine::Color3 kLocked{128, 128, 128};
    // Icon and title belong to the skill's group, not to the skill: group 7 gives
    // potentialskill_icon_s_007.png.
    const int group = MstPotentialSkillModel::getPotentialSkillGroupId(skill.id);
    Sprite* icon = UtilityForLayout::safeCreateForCCSprite(
        formatText("potentialskill_icon_s_%03d.png", group));
    // Changes the looks alone. Whether the slider can move depends on the skill's level and its
    // most.
    if (!skill.isReleased) {
        icon->setColor(kLocked);
        const engine::Size size = icon->getContentSize();
        addChildAt(
            icon, UtilityForLayout::safeCreateForCCSprite("character_detail_icon_lock_ability.png"),
            {size.width - 5, size.height - 5});
    }
    Sprite* frame = UtilityForLayout::safeCreateForCCSprite("potentialskill_iconframe.png");
    addChildAt(frame, icon, UtilityForKorvel::getNodeCenter(frame->getContentSize()));
    // The present level is also the minimum, so a skill can't be lowered to win points for
    // another. The title is empty if the group has no row.
    return RZSliderPopupItem::create(
        frame, findRows<Group>(Group::UniqueId == group).first(&Group::name, std::string()),
        {.value = skill.level,
         .minimum = skill.level,
         .maximum = skill.most,
         .digits = 1,
         .hasButtonLimits = true});
}

}  // namespace

Popup createPotentialLevelPopup(const PotentialLevels& levels,
                                std::function<void(const std::map<int, int>& levels)> chosen) {
    const engine::Ref<PointsLeft> left(engine::make<PointsLeft>(levels));
    RZPopupWindow::Items sliders;
    for (const PotentialLevels::Skill& skill : levels.skills) {
        // Separators go between the sliders, not before the first. They aren't followed, so they
        // don't shift the indices.
        if (!sliders.empty()) {
            sliders.push_back(UtilityForLayout::safeCreateForCCSprite(
                rzlayout::reinforce_confirm_scene::POTENTIAL_SELECT_POPUP_ITEM_SEPARATOR_SPRITE
                    .getFilename()));
        }
        RZSliderPopupItem* const slider = createSlider(skill);
        sliders.push_back(slider);
        left->follow(slider);
    }
    // Sets the label and the limits before the popup is first seen; the sliders must all be
    // followed by now.
    left->update(0);
    // Keeps its own copy of the levels, as the parameter is a reference that may be gone when the
    // player answers.
    const auto decide = [left, levels, chosen = std::move(chosen)] {
        std::map<int, int> raised;
        const std::vector<int> chosenLevels = left->getLevels();
        for (size_t i = 0; i < chosenLevels.size(); ++i) {
            const PotentialLevels::Skill& skill = levels.skills[i];
            // Gives the new level itself, not the increase: from 2 to 4 is stored as 4, and
            // staying at 2 as 0.
            raised[skill.id] = chosenLevels[i] > skill.level ? chosenLevels[i] : 0;
        }
        chosen(raised);
    };
    PopupButton yes = Popup::yes(decide);
    // Reads the sliders whenever it is called, so the button's condition follows the current
    // levels.
    yes.when = [left, levels] { return levels.canDecide(left->getLevels()); };
    return {.title = text::POTENTIAL_SELECT_TITLE,
            .rows = {PopupRow::onBlack(sliders), 5, left.get(), 5,
                     lines({text::POTENTIAL_SELECT_MESSAGE,
                            {text::POTENTIAL_SELECT_ANNOTATION, PopupRow::FONT_COLOR_NORMAL,
                             PopupRow::FONT_PATTERN_10}})},
            .buttons = {yes, Popup::no()}};
}
