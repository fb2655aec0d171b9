/*
 * Builds a popup with three blocks of toggles that work on a copy of the condition. Each tap flips
 * bits in the copy at once, but the caller hears of it through the yes button, which hands over
 * the whole copy; closing the popup in another way leaves the caller's condition as it was.
 * isFiltering() compares the same three masks with those of a fresh condition.
 */
#include "ui/character/CharacterFilterPopup.h"

#include "engine/Sprite.h"
#include "sound/SoundManager.h"
#include "text/areamap.h"
#include "text/common.h"
#include "ui/util/NodeTree.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZMenuItemSprite.h"
#include "ui/widgets/RZPopupWindow.h"

namespace {

// What one button switches in a mask; it may be more than one bit.
struct Button {
    int bits;
    const char* image;
};
constexpr Button kAttributes[] = {
    {1, "filter_attribute_power.png"},
    {2, "filter_attribute_technical.png"},
    {4, "filter_attribute_speed.png"},
    {8, "filter_attribute_heart.png"},
    {16, "filter_attribute_intellect.png"},
    {32, "filter_attribute_none.png"},
    {0x8000, "filter_attribute_multiplecharacter.png"},
    {0x4000, "filter_attribute_vs.png"},
};
// The last button stands for three bits at once: 0xE000 is 0x8000, 0x4000 and 0x2000.
constexpr Button kTypes[] = {
    {1, "filter_type_icn_1.png"},           {2, "filter_type_icn_2.png"},
    {4, "filter_type_icn_3.png"},           {8, "filter_type_icn_4.png"},
    {16, "filter_type_icn_5.png"},          {32, "filter_type_icn_6.png"},
    {64, "filter_type_icn_7.png"},          {128, "filter_type_icn_8.png"},
    {0xE000, "filter_type_icn_others.png"},
};
constexpr Button kStyles[] = {
    {1, "filter_style_icon_01.png"},  {2, "filter_style_icon_02.png"},
    {4, "filter_style_icon_03.png"},  {8, "filter_style_icon_04.png"},
    {16, "filter_style_icon_05.png"}, {32, "filter_style_icon_00.png"},
};

constexpr int kColumns = 5;
constexpr float kGap = 6;
constexpr uint8_t kDim = 90;

void show(engine::MenuItem* item, bool isChosen) {
    UtilityForKorvel::setAllOpacity(item, isChosen ? 255 : kDim);
}

// Above the buttons that are there already.
template <size_t N>
void addButtons(RZPopupWindow& popup, const Button (&buttons)[N],
                const std::shared_ptr<SortFilterCondition>& condition,
                int SortFilterCondition::*mask) {
    std::vector<engine::MenuItem*> items;
    for (const Button& button : buttons) {
        auto* item =
            RZMenuItemSprite::create(UtilityForLayout::safeCreateForCCSprite(button.image));
        item->setTapGuardEnabled(false);
        // Each handler shares ownership of the copy, which therefore lives as long as the buttons
        // do. The bits are captured by value, since the loop is over by the time of a tap.
        item->setCallback([condition, mask, bits = button.bits](engine::MenuItem* tapped) {
            SoundManager::playTapSE();
            int& chosen = (*condition).*mask;
            // Flips the button's bits and leaves the others alone: 5 with a button of 4 becomes 1,
            // and a second tap makes it 5 again. The result also decides at once how bright the
            // button is.
            chosen ^= bits;
            show(tapped, chosen & bits);
        });
        // Buttons start out as the given condition has them. One with several bits is bright as
        // soon as one of them is set.
        show(item, (*condition).*mask & button.bits);
        items.push_back(item);
    }
    popup.addButtonsFromTopLeft(items, kGap, kColumns, engine::Node::kNoTag, {0.5f, 0.5f});
    popup.addHeight(RZPopupWindow::MARGIN);
}

}  // namespace

// The popup is filled from the bottom up, so the code reads in reverse: the yes button is lowest,
// then styles, types and attributes, with the title on top. The height is fitted last, when all
// contents are in.
RZPopupWindow* CharacterFilterPopup::create(const SortFilterCondition& condition, int priority,
                                            std::function<void(const SortFilterCondition&)> done) {
    const auto choice = std::make_shared<SortFilterCondition>(condition);
    RZPopupWindow* popup = RZPopupWindow::createMessagePopup(priority);
    popup->addYesButton([choice, done = std::move(done)] { done(*choice); });
    popup->addHeight(RZPopupWindow::MARGIN);
    addButtons(*popup, kStyles, choice, &SortFilterCondition::styleFilter);
    addButtons(*popup, kTypes, choice, &SortFilterCondition::typeFilter);
    addButtons(*popup, kAttributes, choice, &SortFilterCondition::attributeFilter);
    popup->addTitle(rzresource::areamap::AREMAP_FILTER_TIPS_FILTER_TITLE);
    popup->resizeHeight();
    return popup;
}

// Compares with the defaults instead of 0, so the meaning of "everybody" stays in
// SortFilterCondition alone. Other settings, such as the order, do not count as filtering.
bool CharacterFilterPopup::isFiltering(const SortFilterCondition& condition) {
    const SortFilterCondition all;
    return condition.attributeFilter != all.attributeFilter ||
           condition.typeFilter != all.typeFilter || condition.styleFilter != all.styleFilter;
}
