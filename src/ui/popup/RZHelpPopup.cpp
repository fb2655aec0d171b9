/*
 * Builds a popup of help pictures with an OK button, which can stay locked until the last page was
 * seen, and a command that shows it. The popup's height grows piece by piece during init. The
 * command keeps pictures and callback until it is executed, so setParameter has to come before
 * that.
 */
#include "ui/popup/RZHelpPopup.h"

#include "engine/Sprite.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/widgets/RZPagerView.h"

namespace {

constexpr float kWidth = 290;
constexpr int kGap = 8;
// The row of dots between the button and the pages.
constexpr float kPagerHeight = 16;
// Lets init and isOkEnabled find the button again.
constexpr int kOkTag = 0;

}  // namespace

RZHelpPopup* RZHelpPopup::create(const Options& options, const TapAction& close) {
    return engine::make<RZHelpPopup>(options, close);
}

bool RZHelpPopup::init(const Options& options, const TapAction& close) {
    if (!RZPopupHelperPopup::init()) {
        return false;
    }
    m_close = close;
    setContentSize({kWidth, 0});
    setDecoration();
    setMenuButtonPriority(options.touchPriority);
    addHeight(kGap);
    addYesButton(close, kOkTag);
    addHeight(kGap);

    std::vector<engine::Node*> pages;
    for (const std::string& file : options.pages) {
        // A picture that can't be loaded is left out. If none remains, there is no pager and no
        // lock, and OK works at once.
        if (engine::Sprite* page = engine::Sprite::create(file)) {
            pages.push_back(page);
        }
    }
    if (!pages.empty()) {
        RZPagerView* pager = RZPagerView::create(pages);
        pager->setTouchPriority(options.touchPriority);
        pager->setPosition({0, kPagerHeight});
        addChild(pager);
        // Only the first picture's height counts: 300 gives 300 + 16 = 316.
        addHeight(static_cast<int>(pages[0]->getContentSize().height + kPagerHeight));
        // A single page is already the last, so there is nothing to wait for.
        if (options.isOkLocked && pages.size() > 1) {
            RZCommonButton* button = getButtonByTag(kOkTag);
            button->setEnabled(false);
            pager->setLastPageCallback([button] { button->setEnabled(true); });
        }
    }
    addHeight(kGap);
    resizeHeight();
    setAnchorPoint({0.5f, 0.5f});
    setPosition(UtilityForKorvel::getGameWindowCenter());
    return true;
}

bool RZHelpPopup::isOkEnabled() const {
    return getButtonByTag(kOkTag)->isEnabled();
}

void RZHelpPopupCommand::setParameter(RZHelpPopup::Options options, std::function<void()> closed) {
    m_options = std::move(options);
    m_closed = std::move(closed);
}

void RZHelpPopupCommand::execute() {
    showPopup(RZHelpPopup::create(m_options, [this] {
        // The callback runs first, while the popup is still open.
        if (m_closed) {
            m_closed();
        }
        closePopupByTap();
    }));
}
