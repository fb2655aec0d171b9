#include "scenes/boardgame/BoardBoostList.h"

#include "data/boardgame/BoardBoosts.h"
#include "engine/NineSlice.h"
#include "engine/Sprite.h"
#include "ui/character/RZCharacterIconSprite.h"
#include "ui/richtext/RZTextArea.h"
#include "ui/scene/RZNormalScene.h"
#include "ui/scroll/LTScrollView.h"
#include "ui/util/InfoColumn.h"
#include "ui/util/UtilityForCharacter.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/util/UtilityForList.h"
#include "ui/widgets/RZPopupWindow.h"

using engine::Node;

namespace {

constexpr float kWidth = 260;
constexpr float kCardWidth = 250;
constexpr float kHeight = 250;

void addText(InfoColumn& column, const std::string& text) {
    if (!text.empty()) {
        column.addNode(RZTextArea::createTextAreaAutoResizeHeight(
            text, kCardWidth - 20,
            {.pattern = RZTextArea::FONT_PATTERN_12,
             .alignment = RZTextArea::FONT_ALIGNMENT_CENTER}));
    }
}

Node* createCard(const NoticeEntry::Boost& boost) {
    InfoColumn column(kCardWidth);
    column.addGap(8);
    addText(column, boost.description);
    std::vector<Node*> icons;
    for (const int64_t id : boost.characterIds) {
        icons.push_back(UtilityForCharacter::createNormalCharacterIconSprite(static_cast<int>(id)));
    }
    std::erase(icons, nullptr);
    column.addIcons(icons);
    addText(column, boost.promotion);
    Node* const content = column.build();
    Node* const ground = engine::NineSlice::create("mapbattle_info_chara_bg.png", {}, {1, 1, 7, 6});
    if (!ground) {
        return content;
    }
    ground->setContentSize(content->getContentSize());
    ground->addChild(content);
    return ground;
}

}  // namespace

void BoardBoostList::show(RZNormalScene& screen) {
    const auto close = screen.popups().closing();
    InfoColumn column(kWidth);
    for (const auto& boost : BoardBoosts::getInstance().getBoosts()) {
        column.addNode(createCard(boost));
    }
    RZPopupWindow* const popup = RZPopupWindow::createMessagePopup(ScreenPopups::BUTTON_PRIORITY);
    popup->addYesButton(close);
    popup->addHeight(RZPopupWindow::MARGIN);
    LTScrollView* const view = popup->buildScrollView(column.build(), kHeight);
    popup->addChild(view);
    UtilityForList::addVerticalScrollBar(popup, view);
    popup->addHeight(static_cast<int>(view->getContentSize().height) + RZPopupWindow::MARGIN);
    popup->addItem(UtilityForLayout::safeCreateForCCSprite("mapbattle_info_title_02.png"));
    popup->addHeight(RZPopupWindow::MARGIN / 2);
    popup->resizeHeight();
    screen.popups().show(popup, close);
}
