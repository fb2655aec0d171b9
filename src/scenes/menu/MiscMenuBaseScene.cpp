/*
 * Builds the scrolling list of wide buttons that menu pages share and enlarges a button when a
 * touch begins on it. What a tap does is left to the derived scenes, which recognise a button by
 * its tag.
 */
#include "scenes/menu/MiscMenuBaseScene.h"

#include "engine/Sprite.h"
#include "framework/ui/list/WNListView.h"
#include "text/common.h"
#include "ui/animation/UIAnimation.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/layout/friend_list.h"
#include "ui/util/UtilityForList.h"

using lussetApp::ui::WNListView;

namespace {

constexpr float kTop = 385;
constexpr WNListView::Spaces kSpaces{.row = 2, .column = 2, .top = 5, .left = 12};
constexpr int kSlidingBaseRows = 30;
constexpr float kPressedScale = 1.1f;
constexpr float kFrame = 4;

engine::Node* createButton(const MiscMenuBaseScene::MiscButton& button) {
    engine::Sprite* sprite = engine::Sprite::create(rzresource::common::BUTTON_WIDE_ENABLED);
    if (sprite) {
        const engine::Size size = rzlayout::friend_list::FRIEND_LIST_BOX.getRect().size();
        RZLabelTTF* label = RZLabelTTF::createNormalFont(button.label, button.pattern);
        label->setAdjust({0, 0, size.width - kFrame, size.height - kFrame},
                         FontCodes::FONT_ALIGNMENT_CENTER);
        sprite->addChild(label);
        // The tag belongs on the sprite and not on its label, because the sprite is the item's
        // node, from which the derived scenes read it.
        sprite->setTag(button.tag);
    }
    return sprite;
}

}  // namespace

WNListView* MiscMenuBaseScene::addScrollView(const std::vector<MiscButton>& buttons, float height) {
    WNListView* list = WNListView::createVertical({320, height});
    // The list hangs from kTop whatever its height: 310 gives a position of 385 - 310 = 75, and a
    // lower list would start higher up.
    list->setPosition({0, kTop - height});
    list->setSpaces(kSpaces);
    list->registerEventListener(this);
    for (const MiscButton& button : buttons) {
        list->addItem(createButton(button));
    }
    getBaseLayer()->addChild(list);
    UtilityForList::setListViewSlidein(list, kSlidingBaseRows);
    return list;
}

void MiscMenuBaseScene::itemTouchBegan(WNListView*, lussetApp::ui::WNListViewEventArgs* args) {
    UIAnimation::buttonPushActionWithScale(args->item->getNode(), kPressedScale);
}
