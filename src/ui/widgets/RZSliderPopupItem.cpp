/*
 * Lays out a picture on the left, with a sliding name above a quantity slider to its right. The
 * row takes its size from the picture and the slider, so both are made and measured before
 * anything is placed. The quantity stays in the slider view.
 */
#include "ui/widgets/RZSliderPopupItem.h"

#include <algorithm>

#include "ui/scroll/RZSlideText.h"
#include "ui/util/TouchPriority.h"

namespace {

constexpr float kSideMargin = 15;
constexpr float kMargin = 10;
constexpr int kTextHeight = 20;
// The bar gets this number and its arrows one less.
constexpr int kSliderPriority = TouchPriority::POPUP - 2;

}  // namespace

RZSliderPopupItem* RZSliderPopupItem::create(engine::Node* icon, const std::string& text,
                                             const RZSliderView::SliderPopupStatus& status) {
    return engine::make<RZSliderPopupItem>(icon, text, status);
}

bool RZSliderPopupItem::init(engine::Node* icon, const std::string& text,
                             const RZSliderView::SliderPopupStatus& status) {
    m_slider = RZSliderView::create(status);
    if (!icon) {  // its picture isn't there
        icon = engine::Node::create();
    }
    const engine::Size picture = icon->getContentSize();
    const engine::Size bar = m_slider->getContentSize();
    // A picture of 60 by 60 and a slider of 200 by 40 give 15 + 60 + 10 + 200 + 15 = 300 by
    // max(60, 40 + 10 + 20) + 10 = 80. The slider then spans 10 to 50 in height and the name 50 to
    // 70.
    const engine::Size size{kSideMargin + picture.width + kMargin + bar.width + kSideMargin,
                            std::max(picture.height, bar.height + kMargin + kTextHeight) + kMargin};
    setContentSize(size);

    icon->setAnchorPoint({0.5f, 0.5f});
    icon->setPosition({kSideMargin + picture.width / 2, size.height / 2});
    m_slider->setTouchPriority(kSliderPriority);
    m_slider->setAnchorPoint({1, 0});
    m_slider->setPosition({size.width - kSideMargin, kMargin});
    RZSlideText* name =
        RZSlideText::create(text, {.width = static_cast<int>(bar.width), .height = kTextHeight});
    name->setAnchorPoint({0, 1});
    name->setPosition({kSideMargin + picture.width + kMargin, size.height - kMargin});
    name->startInnerScheduler();
    addChild(icon);
    addChild(m_slider);
    addChild(name);
    return true;
}
