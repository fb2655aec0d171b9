#include "ui/widgets/TwoButtonRow.h"

#include "text/common.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZCommonButton.h"
#include "ui/widgets/RZMenu.h"

TwoButtonRow* TwoButtonRow::create(const std::string& caption, const Choice& first,
                                   const Choice& second, bool isFirstChosen, const Look& look) {
    return engine::make<TwoButtonRow>(caption, first, second, isFirstChosen, look);
}

TwoButtonRow* TwoButtonRow::createOnOff(const std::string& caption, const TapAction& on,
                                        const TapAction& off, bool isOn, const Look& look) {
    return create(caption, {rzresource::common::ON_STR, on}, {rzresource::common::OFF_STR, off},
                  isOn, look);
}

bool TwoButtonRow::init(const std::string& caption, const Choice& first, const Choice& second,
                        bool isFirstChosen, const Look& look) {
    const auto addButton = [&](const Choice& choice, float anchorX, float x) {
        RZCommonButton* button = RZCommonButton::createMediumButton(choice.text);
        button->setCallback(choice.action);
        button->setAnchorPoint({anchorX, 0});
        button->setPosition({x, 0});
        addChild(UtilityForLayout::packageCommonButton(button, look.priority));
        return button;
    };
    m_first = addButton(first, 0.5f, look.width / 2);
    m_second = addButton(second, 1, look.width);
    const float height = m_first->getContentSize().height;
    setContentSize({look.width, height});
    RZLabelTTF* label = RZLabelTTF::createNormalFont(caption, look.pattern);
    label->setAnchorPoint({0, 0.5f});
    label->setPosition({0, height / 2});
    addChild(label);
    choose(isFirstChosen);
    return true;
}

void TwoButtonRow::choose(bool isFirstChosen) {
    m_first->setEnabled(isFirstChosen, true);
    m_second->setEnabled(!isFirstChosen, true);
}
