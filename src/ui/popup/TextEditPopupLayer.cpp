/*
 * Lets the player edit one or more texts in a window that goes through up to three steps: Edit,
 * Confirm and Done. openPopup() builds a new window for each step and carries the typed texts over
 * through m_contents. verify() sends the texts to be checked and leads to save(), directly or by
 * way of Confirm; after a successful save comes finish() or the Done step. m_isEnabled is true
 * from the building of a window until it starts to close, and taps or keys outside that time
 * change nothing.
 */
#include "ui/popup/TextEditPopupLayer.h"

#include <algorithm>

#include "engine/Actions.h"
#include "engine/NineSlice.h"
#include "engine/Sprite.h"
#include "framework/core/KorvelCommon.h"
#include "framework/core/TextFormat.h"
#include "framework/core/TextTools.h"
#include "framework/core/Utf8.h"
#include "sound/SoundManager.h"
#include "ui/animation/UIAnimation.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/scene/AskServer.h"
#include "ui/scene/BackKeyExecuteStatus.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/widgets/RZPopupEditBox.h"
#include "ui/widgets/RZPopupWindow.h"

namespace {

constexpr float kSide = 11;
constexpr float kEditGap = 3;
constexpr float kFontSize = 14;

// Takes a copy, because removeLineFeed() changes its argument in place.
std::string withoutLineFeeds(std::string text) {
    UtilityForKorvel::removeLineFeed(text);
    return text;
}

}  // namespace

TextEditPopupLayer* TextEditPopupLayer::create(Contents contents, int priority) {
    return engine::make<TextEditPopupLayer>(std::move(contents), priority);
}

bool TextEditPopupLayer::init(Contents contents, int priority) {
    if (!RZTouchStopLayer::init()) {
        return false;
    }
    m_contents = std::move(contents);
    setTouchPriority(priority);
    setKeyEnabled(true);
    addBlackLayer();
    openPopup(Step::Edit);
    return true;
}

void TextEditPopupLayer::openPopup(Step step) {
    m_step = step;
    if (m_popup) {
        // The typed texts have to be saved before the old window goes, since the boxes are its
        // children. createBoxes() fills the new boxes from m_contents, so without this a step back
        // from Confirm would lose the edits.
        for (size_t i = 0; i < m_boxes.size(); ++i) {
            m_contents.boxes[i].text = m_boxes[i]->getText();
        }
        removeChild(m_popup);
    }
    m_popup = RZPopupWindow::createMessagePopup(getTouchPriority() - 1);
    // Rows are added from the bottom up: the buttons come first and the title last.
    addButtons();
    m_popup->addHeight(RZPopupWindow::MARGIN);
    // Picks the note of the step by reference. An empty one leaves out both the text and the gap
    // above it.
    if (const std::string& note = step == Step::Edit      ? m_contents.note
                                  : step == Step::Confirm ? m_contents.confirmNote
                                                          : m_contents.doneNote;
        !note.empty()) {
        m_popup->addTextArea(note, FontCodes::FONT_COLOR_NORMAL, FontCodes::FONT_PATTERN_10);
        m_popup->addHeight(RZPopupWindow::MARGIN / 2);
    }
    if (m_contents.createDetails) {
        m_popup->addItem(m_contents.createDetails(getTouchPriority() - 1, step == Step::Edit));
        m_popup->addHeight(RZPopupWindow::MARGIN / 2);
    }
    m_popup->addItem(createBoxes());
    m_popup->addHeight(RZPopupWindow::MARGIN);
    m_popup->addTitle(m_contents.title);
    m_popup->addHeight(RZPopupWindow::MARGIN);
    m_popup->resizeHeight();
    m_popup->setPosition(UtilityForKorvel::getGameWindowCenter());
    addChild(m_popup);
    UIAnimation::showPopup(m_popup);
    m_isEnabled = true;
}

void TextEditPopupLayer::addButtons() {
    const auto leave = [this] { close(); };
    if (m_step == Step::Done) {
        m_popup->addYesButton(leave);
    } else if (m_step == Step::Confirm) {
        m_popup->addTwoButton(
            m_contents.confirmLabel, [this] { save(); }, m_contents.closeLabel, leave);
    } else {
        m_popup->addTwoButton(
            m_contents.saveLabel, [this] { verify(); }, m_contents.closeLabel, leave);
    }
}

// Only the first call for a window has an effect; a later one finds m_isEnabled false, and its
// "then" is dropped. openPopup() sets the flag again for the next window.
void TextEditPopupLayer::closePopup(std::function<void()> then) {
    if (std::exchange(m_isEnabled, false)) {
        UIAnimation::closePopup(m_popup, engine::Call::create(std::move(then)));
    }
}

// ---- the boxes ----------------------------------------------------------------------------------

engine::Node* TextEditPopupLayer::createBoxes() {
    const bool isEditable = m_step == Step::Edit;
    const float width = RZPopupWindow::DEFAULT_WIDTH - 2 * RZPopupWindow::MARGIN;
    engine::Node* const holder =
        engine::NineSlice::create("home_pirates_alliance_window_inner.png", {}, {4, 4, 1, 1});
    float height = 8;
    m_boxes.resize(m_contents.boxes.size());
    m_remaining.resize(m_contents.boxes.size());
    // Goes from the last box to the first because the height grows upwards while the boxes are
    // listed from the top. With two boxes i is 1, then 0; with none the body never runs, and the
    // unsigned index is not used below 0.
    for (size_t i = m_boxes.size(); i-- > 0;) {
        const Box& contents = m_contents.boxes[i];
        // Starts with the full length so that the label has a height to lay out by;
        // showRemaining() puts in the real number at the end of the pass.
        RZLabelTTF* remaining = RZLabelTTF::createNormalFont(
            formatText(m_contents.remainingFormat, contents.maxLength), FontCodes::FONT_PATTERN_9);
        remaining->setAnchorPoint({1, 0});
        remaining->setPosition({width - kSide, height});
        holder->addChild(remaining);
        height += remaining->getContentSize().height;

        RZPopupEditBox* box = RZPopupEditBox::create(0,
                                                     contents.height > Box().height
                                                         ? "home_pirates_alliance_form_02.png"
                                                         : "home_pirates_alliance_form_01.png",
                                                     contents.height);
        box->setFont(KorvelCommon::m_font_normal, kFontSize);
        box->setMaxLength(contents.maxLength);
        if (isEditable) {
            box->setPlaceHolder(formatText(contents.placeholder, contents.maxLength));
        }
        box->setText(withoutLineFeeds(contents.text));
        box->setDefaultTouchPriority(getTouchPriority() - 1);
        box->setEnabled(isEditable);
        box->setDelegate(this);
        box->setAnchorPoint({1, 0});
        box->setPosition({width - kSide, height});
        holder->addChild(box);
        // For a single box of height 62 over a label of height h, the box stands at 8 + h, the row
        // ends at 8 + h + 62 + 3 + 3 = 76 + h, and the holder becomes 80 + h high.
        height += contents.height + kEditGap;
        if (contents.isMandatory && isEditable) {
            if (auto* mark = engine::Sprite::create("home_pirates_alliance_label_required.png")) {
                mark->setPosition({kSide + mark->getContentSize().width / 2, height});
                holder->addChild(mark, 1);
            }
        }
        height += kEditGap;
        m_boxes[i] = box;
        m_remaining[i] = remaining;
        // Needs the box and label stored under this index, as it reads both from the vectors.
        showRemaining(i);
    }
    holder->setContentSize({width, height + 4});
    return holder;
}

void TextEditPopupLayer::showRemaining(size_t i) {
    // Counts characters, not bytes, to match maxLength. With a limit of 40, a text of 12 shows 28
    // left, and one of 45 shows 0 instead of -5.
    const int length = static_cast<int>(utf8Length(m_boxes[i]->getText()));
    m_remaining[i]->setString(formatText(m_contents.remainingFormat,
                                         std::max(m_contents.boxes[i].maxLength - length, 0)));
}

void TextEditPopupLayer::editBoxEditingDidEnd(engine::EditBox* edited) {
    edited->setText(withoutLineFeeds(edited->getText()));
    // The position in m_boxes is also the index into m_remaining and m_contents.boxes.
    // createBoxes() makes this layer the delegate just of boxes that it puts in m_boxes.
    const auto box = std::ranges::find(m_boxes, edited);
    showRemaining(static_cast<size_t>(box - m_boxes.begin()));
}

TextEditPopupLayer::Texts TextEditPopupLayer::getTexts() const {
    Texts texts;
    for (const RZPopupEditBox* box : m_boxes) {
        texts.push_back(box->getText());
    }
    return texts;
}

// ---- the requests -------------------------------------------------------------------------------

void TextEditPopupLayer::verify() {
    if (!m_isEnabled) {
        return;
    }
    SoundManager::playTapSE();
    const Texts texts = getTexts();
    for (size_t i = 0; i < texts.size(); ++i) {
        // One empty mandatory text is enough to stop here: nothing is sent and the window stays
        // open for editing.
        if (m_contents.boxes[i].isMandatory && texts[i].empty()) {
            return;
        }
    }
    const auto request = [&](RZHttpAgent& agent, auto done) {
        m_contents.verify(texts, agent, done);
    };
    askServer(this, request, [this](ASYNC_RESULT result) {
        // After a refusal the window stays open and enabled, so the player can change the text and
        // try again.
        if (result != ASYNC_RESULT_SUCCESS) {
            return;
        }
        // Without a confirm label the Edit window is still open and enabled here, which save()
        // needs in order to go on.
        if (m_contents.confirmLabel.empty()) {
            save();
        } else {
            closePopup([this] { openPopup(Step::Confirm); });
        }
    });
}

void TextEditPopupLayer::save() {
    if (!m_isEnabled) {
        return;
    }
    // Coming from Edit, verify() has already played the sound for this tap.
    if (m_step == Step::Confirm) {
        SoundManager::playTapSE();
    }
    const Texts texts = getTexts();
    const auto request = [&](RZHttpAgent& agent, auto done) {
        m_contents.save(texts, agent, done);
    };
    askServer(this, request, [this](ASYNC_RESULT result) {
        // With a doneNote, a failed save keeps the window open for another try. Without one, the
        // window closes and the layer goes without calling "saved".
        if (result != ASYNC_RESULT_SUCCESS && !m_contents.doneNote.empty()) {
            return;
        }
        closePopup([this, result] {
            if (result != ASYNC_RESULT_SUCCESS) {
                removeFromParent();
            } else if (m_contents.doneNote.empty()) {
                finish();
            } else {
                openPopup(Step::Done);
            }
        });
    });
}

void TextEditPopupLayer::finish() {
    // The texts are read from the boxes, so this has to come before the layer is removed. "saved"
    // must be set, as calling an empty std::function throws.
    m_contents.saved(getTexts());
    removeFromParent();
}

void TextEditPopupLayer::close() {
    if (!m_isEnabled) {
        return;
    }
    SoundManager::playTapSE();
    // Leaving means something else in each step: Edit drops the changes, Confirm goes back to Edit
    // with the texts kept, and Done still reports them through finish(), because they are saved by
    // then.
    closePopup([this] {
        switch (m_step) {
        case Step::Edit: removeFromParent(); break;
        case Step::Confirm: openPopup(Step::Edit); break;
        case Step::Done: finish(); break;
        }
    });
}

void TextEditPopupLayer::keyBackClicked() {
    // Marks the key as handled even while the window is closing and close() does nothing.
    BackKeyExecuteStatus::instance()->setIsDone(true);
    close();
}
