/*
 * Lays out a caption with two buttons and keeps exactly one of them lit. A tap goes through
 * choose, then to the callback, then to the sound, while choose called from outside changes only
 * the look.
 */
#include "ui/widgets/TwoButtonRow.h"

#include "sound/SoundManager.h"
#include "text/common.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZCommonButton.h"
#include "ui/widgets/RZMenu.h"

TwoButtonRow* TwoButtonRow::create(const Texts& texts, bool isFirstChosen, const Changed& changed,
                                   const Look& look) {
    return engine::make<TwoButtonRow>(texts, isFirstChosen, changed, look);
}

TwoButtonRow* TwoButtonRow::createOnOff(const std::string& caption, bool isOn,
                                        const Changed& changed, const Look& look) {
    return create({caption, rzresource::common::ON_STR, rzresource::common::OFF_STR}, isOn, changed,
                  look);
}

bool TwoButtonRow::init(const Texts& texts, bool isFirstChosen, const Changed& changed,
                        const Look& look) {
    m_changed = changed;
    m_isFixed = look.isFixed;
    const auto addButton = [&](const std::string& text, float anchorX, float x, bool isFirst) {
        RZCommonButton* button = RZCommonButton::createMediumButton(text);
        button->setCallback([this, isFirst] {
            // The look changes before the callback runs, so a callback that calls choose has the
            // last word.
            choose(isFirst);
            m_changed(isFirst);
            SoundManager::playTapSE();
        });
        button->setAnchorPoint({anchorX, 0});
        button->setPosition({x, 0});
        addChild(UtilityForLayout::packageCommonButton(button, look.priority));
        return button;
    };
    // With a width of 300 and a shift of 20, the first button is centred at 170, and the second
    // ends at the right edge, 300.
    m_first = addButton(texts.first, 0.5f, look.width / 2 + look.firstShift, true);
    m_second = addButton(texts.second, 1, look.width, false);
    const float height = m_first->getContentSize().height;
    setContentSize({look.width, height});
    RZLabelTTF* label = RZLabelTTF::createNormalFont(texts.caption, look.pattern);
    label->setAnchorPoint({0, 0.5f});
    label->setPosition({0, height / 2});
    addChild(label);
    // Only now, since choose uses both buttons without a check.
    choose(isFirstChosen);
    return true;
}

void TwoButtonRow::choose(bool isFirstChosen) {
    // The first argument lights the button, the second lets it take taps; a fixed row refuses them
    // on both buttons.
    m_first->setEnabled(isFirstChosen, !m_isFixed);
    m_second->setEnabled(!isFirstChosen, !m_isFixed);
}
