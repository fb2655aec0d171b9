/*
 * Asks for consent to targeted ads and to analytics with one row for each, three buttons and a
 * scrolling explanation. A tap on a row changes m_choices and its tick together, so the two agree
 * at any time. The buttons pass either those choices or a fixed set to finish, which hands them to
 * the owner's answer function. Separately, the scroll view reports touches on the explanation, and
 * a tap on a link there opens its page.
 */
#include "ui/popup/RZConsentModulePopup.h"

#include "engine/ColorLayer.h"
#include "engine/Sprite.h"
#include "framework/core/KorvelCommon.h"
#include "framework/core/TextFormat.h"
#include "framework/platform/AppBridge.h"
#include "sound/SoundManager.h"
#include "text/gdpr.h"
#include "ui/layout/gdpr.h"
#include "ui/richtext/RZTextArea.h"
#include "ui/richtext/RZTextParser.h"
#include "ui/scroll/LTScrollView.h"
#include "ui/scroll/RZSlideText.h"
#include "ui/util/TouchPriority.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/util/UtilityForList.h"
#include "ui/widgets/RZMenu.h"
#include "ui/widgets/RZMenuItem.h"
#include "ui/widgets/RZMenuItemSprite.h"
#include "ui/widgets/RZPopupWindow.h"

using namespace rzresource::gdpr;

namespace {

constexpr int kConsentPriority = TouchPriority::POPUP;
constexpr float kConsentWidth = RZPopupWindow::DEFAULT_WIDTH - 30;
constexpr float kRowHeight = 30;
constexpr float kConsentGap = 6;
constexpr float kExplanationHeight = 240;
constexpr float kScrollBarWidth = 5;
// A finger that moves farther scrolls.
constexpr float kTapTolerance = 10;

// Used by the rows' detail buttons and by the links in the explanation, so both sound and open
// alike.
void openPage(const std::string& address) {
    SoundManager::playTapSE();
    execUrlScheme(address.c_str());
}

}  // namespace

RZConsentModulePopup* RZConsentModulePopup::create(const ConsentChoices& choices, Answer answer) {
    return engine::make<RZConsentModulePopup>(choices, std::move(answer));
}

bool RZConsentModulePopup::init(const ConsentChoices& choices, Answer answer) {
    if (!Layer::init()) {
        return false;
    }
    // Must be set before the rows are made, since createRow reads the first ticks from it.
    m_choices = choices;
    m_answer = std::move(answer);

    RZPopupWindow* popup = RZPopupWindow::createMessagePopup(kConsentPriority);
    addButtons(popup);
    popup->addHeight(RZPopupWindow::MARGIN);
    popup->addItem(createRow(CONSENT_GDPR_AD_TAGETING, &ConsentChoices::targeting,
                             KorvelCommon::m_consent_module_ads_url));
    popup->addItem(createRow(CONSENT_GDPR_ANALYTICS, &ConsentChoices::analytics,
                             KorvelCommon::m_consent_module_analytics_url));
    popup->addHeight(RZPopupWindow::MARGIN);
    addExplanation(popup);
    popup->addHeight(RZPopupWindow::MARGIN);
    // Comes after the last piece, when the heights of all of them have been added.
    popup->resizeHeight();
    addChild(popup);
    return true;
}

// Only the middle button looks at the ticks, and it reads them when it is pressed, not when it is
// made. The other two pass a fixed answer and leave m_choices as it is.
void RZConsentModulePopup::addButtons(RZPopupWindow* popup) {
    using Button = RZCommonButton;
    popup->addThreeButtons(
        {RZPopupWindow::createButton(CONSENT_GDPR_REJECT_ALL, [this] { finish({}); }),
         RZPopupWindow::createButton(
             CONSENT_GDPR_ACCEPT_SELECTED, [this] { finish(m_choices); }, -1, Button::BUTTON_RED),
         RZPopupWindow::createButton(
             CONSENT_GDPR_ACCEPT_ALL, [this] { finish({.analytics = true, .targeting = true}); },
             -1, Button::BUTTON_RED)});
}

// The box with its text takes a tap, and so does the button to the page about it.
engine::Node* RZConsentModulePopup::createRow(const std::string& text, bool ConsentChoices::*choice,
                                              const std::string& page) {
    constexpr float kMiddle = kRowHeight / 2;
    auto* row =
        engine::ColorLayer::create(engine::Color4{0, 0, 0, 255}, {kConsentWidth, kRowHeight});
    engine::Sprite* box = UtilityForLayout::safeCreateForCCSprite("GDPR_common_checkbox_bg.png");
    engine::Sprite* tick =
        UtilityForLayout::safeCreateForCCSprite("GDPR_common_checkbox_check.png");
    // Box and tick share one place; the tick is added to the item later and so lies over the box.
    for (engine::Sprite* sprite : {box, tick}) {
        sprite->setAnchorPoint({0, 0.5f});
        sprite->setPosition({kConsentGap, kMiddle});
    }
    tick->setVisible(m_choices.*choice);

    RZMenuItemSprite* details = RZMenuItemSprite::create(
        UtilityForLayout::safeCreateForCCSprite(rzlayout::gdpr::GDPR_READ_MORE.getFilename()));
    details->setAnchorPoint({1, 0.5f});
    details->setPosition({kConsentWidth - kConsentGap, kMiddle});
    // The address is captured as a copy, because the parameter is gone by the time of the tap.
    details->setCallback([page] { openPage(page); });

    // The item covers the row up to one gap before the details button, so their areas don't
    // overlap. With a row of 260, a box of 20 and a button of 30, the text starts at 2 * 6 + 20 =
    // 32 and the item ends at 260 - 12 - 30 = 218, while the button starts at 224. The label gets
    // the 186 between 32 and 218.
    const float textX = 2 * kConsentGap + box->getContentSize().width;
    const float itemWidth = kConsentWidth - 2 * kConsentGap - details->getContentSize().width;
    RZSlideText* label = RZSlideText::create(text, {.width = static_cast<int>(itemWidth - textX),
                                                    .height = static_cast<int>(kRowHeight),
                                                    .pattern = RZSlideText::FONT_PATTERN_14});
    label->setAnchorPoint({0, 0.5f});
    label->setPosition({textX, kMiddle});
    label->startInnerScheduler();

    // The member pointer tells which choice the row stands for, so both rows share this code. The
    // tick is a child of the item and lasts as long as this callback can be called.
    RZMenuItem* item = RZMenuItem::create([this, choice, tick] {
        SoundManager::playTapSE();
        m_choices.*choice = !(m_choices.*choice);
        tick->setVisible(m_choices.*choice);
    });
    // Anchored at the row's corner, so the children keep the positions worked out for the row.
    item->setAnchorPoint({0, 0});
    item->setPosition({0, 0});
    item->setContentSize({itemWidth, kRowHeight});
    item->addChild(box);
    item->addChild(tick);
    item->addChild(label);

    RZMenu* menu = RZMenu::create({item, details});
    menu->setPosition({0, 0});
    menu->setTouchPriority(kConsentPriority);
    row->addChild(menu);
    return row;
}

void RZConsentModulePopup::addExplanation(RZPopupWindow* popup) {
    // The policy's address is put into the text before the text area is made from it, so it can
    // become part of a link. The width leaves 5 for the scroll bar.
    m_explanation = RZTextArea::createTextAreaAutoResizeHeight(
        formatNamedValues(CONSENT_GDPR_DESCRIPTION.get(),
                          {{"PRIVACY_POLICY", KorvelCommon::m_privacy_policy_url}}),
        kConsentWidth - kScrollBarWidth,
        {.breakType = RZTextParser::getCurrentLanguageAutoLineBreakType()});
    LTScrollView* view = popup->buildScrollView(m_explanation, kExplanationHeight);
    // Without this the two touch methods below wouldn't be called, and the links would be dead.
    view->registerEventHandler(this);
    popup->addItem(view);
    UtilityForList::addVerticalScrollBar(popup, view);
}

// Only reports the choices; it doesn't close anything. With no answer function just the sound is
// played.
void RZConsentModulePopup::finish(const ConsentChoices& choices) {
    SoundManager::playTapSE();
    if (m_answer) {
        // The answer may end this popup.
        const Answer answer = m_answer;
        answer(choices);
    }
}

void RZConsentModulePopup::scrollViewTouchBegan(engine::Touch* touch) {
    // Kept in the same coordinates as the end point, so that the distance between them can be
    // measured.
    m_touchStart = touch->getLocation();
}

void RZConsentModulePopup::scrollViewTouchEnded(engine::Touch* touch) {
    const engine::Point end = touch->getLocation();
    // The link is looked up where the finger leaves, and the distance tells a tap from a scroll.
    // From (100, 200) to (106, 208) is exactly 10 and still opens the link; to (109, 208) is about
    // 12 and doesn't.
    const TextAreaImageObject* link = m_explanation->findImageObject(end);
    if (link && link->kind == TextAreaImageObject::URL &&
        end.distance(m_touchStart) <= kTapTolerance) {
        openPage(link->target);
    }
}
