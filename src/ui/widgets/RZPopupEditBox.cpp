/*
 * A single-line text box and a variant for several lines that reuses its set-up. init() sizes the
 * box by its picture, sets font and input rules and subscribes to kClose, which ends the editing
 * whenever it is posted, until the destructor unsubscribes. updateEditBoxPosition() has an effect
 * only once the box has a parent.
 */
#include "ui/widgets/RZPopupEditBox.h"

#include "engine/NineSlice.h"
#include "engine/NotificationCenter.h"
#include "framework/core/KorvelCommon.h"

namespace {

constexpr float kFontSize = 16;
constexpr float kWidthWithoutPicture = 234;

}  // namespace

RZPopupEditBox* RZPopupEditBox::create(int alignment, const std::string& fileName, float height) {
    return engine::make<RZPopupEditBox>(alignment, fileName, height);
}

RZPopupEditBox::~RZPopupEditBox() {
    engine::NotificationCenter::instance().removeAllObservers(this);
}

bool RZPopupEditBox::init(int alignment, const std::string& fileName, float height) {
    engine::NineSlice* background = engine::NineSlice::create(fileName);
    // A picture that reports no width gives way to the fixed width.
    const float width = background->getContentSize().width;
    if (!initWithSizeAndBackgroundSprite({width > 0 ? width : kWidthWithoutPicture, height},
                                         background, alignment)) {
        return false;
    }
    setFont(KorvelCommon::m_font_normal, kFontSize);
    setFontColor(engine::kBlack);
    setReturnType(engine::ReturnType::Done);
    setInputMode(engine::InputMode::SingleLine);
    setInputFlag(engine::InputFlag::SentenceCapitals);
    engine::NotificationCenter::instance().addObserver(this, &RZPopupEditBox::closeEditBox, kClose);
    return true;
}

void RZPopupEditBox::updateEditBoxPosition() {
    if (engine::Node* parent = getParent()) {
        // The box's position is relative to its parent, while the dialog's rectangle is given in
        // world coordinates.
        const engine::Point position = parent->convertToWorldSpace(getPosition());
        setEditDialogRect(
            {position.x, position.y, getContentSize().width, getContentSize().height});
    }
}

RZPopupTextViewEditBox* RZPopupTextViewEditBox::create(int alignment, const std::string& fileName,
                                                       float height) {
    return engine::make<RZPopupTextViewEditBox>(alignment, fileName, height);
}

bool RZPopupTextViewEditBox::init(int alignment, const std::string& fileName, float height) {
    if (!RZPopupEditBox::init(alignment, fileName, height)) {
        return false;
    }
    // These replace the Done key and the single line that the base init() has just set, so they
    // must come after it.
    setReturnType(engine::ReturnType::Default);
    setInputMode(engine::InputMode::Any);
    return true;
}
