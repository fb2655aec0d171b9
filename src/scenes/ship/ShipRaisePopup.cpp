/*
 * Asks for a number of levels with a slider and shows the parts that number takes. LevelChooser
 * looks at its slider on each update and, when the number has changed, passes the new needs to the
 * two PartsRows, which answer whether the stock is enough. The yes button asks the chooser for
 * that answer, and for the levels when it is pressed. The rows have to be handed over with follow
 * before the popup is shown.
 */
#include "scenes/ship/ShipRaisePopup.h"

#include "engine/ColorLayer.h"
#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "scenes/ship/ShipPartsStock.h"
#include "text/common.h"
#include "text/dockyard.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/popup/Popup.h"
#include "ui/richtext/RZTextArea.h"
#include "ui/scene/RZNormalScene.h"
#include "ui/scroll/RZSlideText.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZSliderView.h"

namespace text = rzresource::dockyard;
using engine::Node;
using engine::Sprite;

namespace {

// One kind of parts: how many it takes, and how many there are.
class PartsRow : public Node {
public:
    bool init(const ShipPartsKind& kind) {
        if (!Node::init()) {
            return false;
        }
        m_kind = &kind;
        Sprite* frame = UtilityForLayout::safeCreateForCCSprite("dockyard_icon_coke_bg.png");
        const engine::Size size = frame->getContentSize();
        const float middle = size.height / 2;
        frame->setPosition({size.width / 2, middle});
        addChild(frame);
        Sprite* icon = UtilityForLayout::safeCreateForCCSprite(kind.icon);
        icon->setPosition({14, middle});
        addChild(icon);
        RZLabelTTF* name = RZLabelTTF::createNormalFont(kind.name, FontCodes::FONT_PATTERN_12);
        name->setAnchorPoint({0, 0.5f});
        name->setPosition({26, middle});
        addChild(name);
        // Empty until the first show, which LevelChooser::follow brings about.
        m_count = RZLabelTTF::createNormalFont("", FontCodes::FONT_PATTERN_12);
        m_count->setAnchorPoint({1, 0.5f});
        m_count->setPosition({size.width - 6, middle});
        addChild(m_count);
        setContentSize(size);
        // The content size set above is that of the frame, as a plain node has none of its own for
        // the popup to lay out.
        return true;
    }
    using Node::init;

    // Whether there are enough.
    bool show(int needed) {
        // The comparison uses the number that is shown, so colour, text and answer always agree.
        const int stock = m_kind->getShownStock();
        m_count->setString(formatText("%d/%d", needed, stock));
        m_count->setColor(needed > stock ? FontCodes::FONT_COLOR_RED
                                         : FontCodes::FONT_COLOR_NORMAL);
        return needed <= stock;
    }

private:
    const ShipPartsKind* m_kind = nullptr;
    RZLabelTTF* m_count = nullptr;  // a child
};

// The slider, and what follows it.
class LevelChooser : public Node {
public:
    bool init(const ShipData& ship, int priority) {
        constexpr engine::Color4 kBlack{0, 0, 0, 255};
        constexpr float kWidth = 240;
        constexpr float kMargin = 10;
        if (!Node::init()) {
            return false;
        }
        // A copy, because the chooser stays in the popup after the caller's ship may be gone.
        m_ship = ship;
        m_slider = RZSliderView::create(
            {.value = 1, .minimum = 1, .maximum = ship.maxLevel - ship.level, .digits = 1});
        m_slider->setTouchPriority(priority);
        m_slider->setAnchorPoint({0.5f, 0});
        m_slider->setPosition({kWidth / 2, kMargin});
        const float sliderHeight = m_slider->getContentSize().height;
        RZTextArea* label = RZTextArea::createTextAreaAutoResizeHeight(
            text::REINFORCE_COUNT, kWidth - 2 * kMargin,
            {.alignment = FontCodes::FONT_ALIGNMENT_CENTER});
        label->setAnchorPoint({0.5f, 0});
        label->setPosition({kWidth / 2, sliderHeight + 2 * kMargin});
        // Three margins: below the slider, between it and the label, and above the label. A slider
        // of 40 and a label of 20 make 90.
        const engine::Size size{kWidth,
                                sliderHeight + label->getContentSize().height + 3 * kMargin};
        // Added first, so that it lies behind the other two.
        addChild(engine::ColorLayer::create(kBlack, size));
        addChild(m_slider);
        addChild(label);
        setContentSize(size);
        return true;
    }
    using Node::init;

    // The rows that follow the slider; they stand in the popup.
    void follow(PartsRow* normal, PartsRow* super) {
        m_normal = normal;
        m_super = super;
        // Fills the rows and m_hasParts at once, without waiting for the first frame. Both rows
        // must be set before this.
        update(0);
        scheduleUpdate();
    }

    int getLevels() const { return m_slider->getSettingQuantity(); }
    bool hasParts() const { return m_hasParts; }

    void update(float) override {
        // The slider is asked on every frame, but the rows are written only after a change. A
        // stock that changes meanwhile is seen at the next move of the slider.
        if (getLevels() == m_shown) {
            return;
        }
        m_shown = getLevels();
        const ShipData::Parts parts = m_ship.getPartsForLevels(m_shown);
        // Both rows are called before the answers are joined. Within one "&&" the second would
        // keep its old number whenever the first is short.
        const bool hasNormal = m_normal->show(parts.normal);
        const bool hasSuper = m_super->show(parts.super);
        m_hasParts = hasNormal && hasSuper;
    }

private:
    ShipData m_ship;
    // Below the slider's minimum of 1, so that the first update never takes its early way out.
    int m_shown = 0;
    bool m_hasParts = false;
    PartsRow* m_normal = nullptr;
    PartsRow* m_super = nullptr;
    RZSliderView* m_slider = nullptr;  // a child
};

}  // namespace

void ShipRaisePopup::show(RZNormalScene& screen, const ShipData& ship,
                          std::function<void(int levels)> chosen) {
    // The Ref is shared with the button's callbacks, which read the slider for as long as they
    // exist.
    const engine::Ref chooser =
        engine::make<LevelChooser>(ship, int{ScreenPopups::BUTTON_PRIORITY});
    auto* normal = engine::make<PartsRow>(ShipPartsKind::NORMAL);
    auto* super = engine::make<PartsRow>(ShipPartsKind::SUPER);
    chooser->follow(normal, super);
    PopupButton yes = Popup::yes([chooser, chosen] { chosen(chooser->getLevels()); });
    // Asked anew through the chooser, since the answer changes as the slider moves.
    yes.when = [chooser] { return chooser->hasParts(); };
    yes.tag = YES;
    Popup popup{.buttons = {yes, Popup::no()}};
    popup.add({{ship.name, FontCodes::FONT_PATTERN_16}});
    popup.add({4, ship.subName});
    popup.add({chooser.get(), 8, normal, 4, super, text::POPUP_CONFIRM});
    screen.popups().show(popup);
}
