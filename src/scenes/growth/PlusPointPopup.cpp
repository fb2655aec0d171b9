/*
 * Builds the popup in which a player spreads stocked plus points over three statuses of a
 * character. PlusRows takes a snapshot of the user and the character in init(), and the sliders
 * get their ranges from it. createSlider() hands each slider back through follow(), and from then
 * on update() reads them to rewrite values, pluses and the price. Nothing is spent here: OK passes
 * the added points and their cost to the callback. The sliders must be in place before update(),
 * getAdded() or chooseMost() runs, as these use them unchecked.
 */
#include "scenes/growth/PlusPointPopup.h"

#include <algorithm>
#include <array>

#include "data/character/CharacterDataFactory.h"
#include "data/character/PlusPrices.h"
#include "data/user/UserDataManager.h"
#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "sound/SoundManager.h"
#include "text/character_box.h"
#include "text/common.h"
#include "text/reinforce_confirm.h"
#include "ui/character/GainRow.h"
#include "ui/character/RZCharacterIconSprite.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/layout/reinforce_confirm_scene.h"
#include "ui/popup/ScreenPopups.h"
#include "ui/util/NodeTree.h"
#include "ui/util/UtilityForCharacter.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZMenu.h"
#include "ui/widgets/RZSliderPopupItem.h"

using engine::Node;
using UtilityForKorvel::addChildAt;
namespace text = rzresource::reinforce_confirm;

namespace {

constexpr float kWidth = 260;

// One row of the popup and the slider that belongs to it. The pointer to member lets the same
// loops read and write the right field of any PlusValues, so a further status needs no code of its
// own there.
struct Status {
    int characterId;  // of the item that stands for it
    const rzresource::StringResource* name;
    int PlusValues::*plus;
    int gain;  // of one point
    int value;
    int stock;
    // Limit of the whole plus, counting the points the character already has.
    int most;
};

// Value, plus and limit of each status, as the sliders have them.
class PlusRows : public Node {
public:
    bool init(const CharacterDataLite& base) {
        const UserDataObject user = UserDataManager::getInstance().createUserData();
        namespace box = rzresource::character_box;
        m_coins = user.getCoin();
        m_before = getPlusValues(base);
        // The order here fixes the index that labels, sliders and createSlider() share.
        m_statuses = {{
            {9001, &box::HEALTH_LABEL, &PlusValues::stamina, 5, base.health,
             user.getStockPlusStamina(), user.getMaxPlusStamina()},
            {9002, &box::ATTACK_LABEL, &PlusValues::attack, 2, base.attackDamage,
             user.getStockPlusAttack(), user.getMaxPlusAttack()},
            {9003, &box::RESTORATION_LABEL, &PlusValues::healing, 1, base.restoration,
             user.getStockPlusHealing(), user.getMaxPlusHealing()},
        }};
        constexpr float kHeight = 78;
        constexpr float kRow = 18;
        if (!Node::init()) {
            return false;
        }
        setContentSize({kWidth, kHeight});
        addChildAt(
            this,
            UtilityForLayout::safeCreateForCCSprite("common_character_window_wata_bg_wide.png"),
            {kWidth / 2, 48});
        auto* icon = RZCharacterIconSprite::createAsChosen(base);
        addChildAt(this, icon, {34, 48});
        for (size_t i = 0; i < m_statuses.size(); ++i) {
            const Status& status = m_statuses[i];
            // Rows go downwards at y 66, 48 and 30, so the middle one is level with the icon at
            // 48.
            const float y = 66 - kRow * static_cast<float>(i);
            const auto add = [this, y](const std::string& words, float x, float anchor) {
                RZLabelTTF* label = RZLabelTTF::createNormalFont(words, FontCodes::FONT_PATTERN_12);
                addChildAt(this, label, {x, y}, {anchor, 0.5f});
                return label;
            };
            add(*status.name, 104, 1);
            // Value and plus start empty; update() writes them once the sliders exist.
            m_values[i] = add("", 140, 1);
            m_pluses[i] = add("", 174, 1);
            m_pluses[i]->setColor(FontCodes::FONT_COLOR_YELLOW);
            add(formatText(text::STATUSUP_POPUP_MAX.get(), status.most), 180, 0);
        }
        m_cost = GainRow::create({150, kRow}, {.name = text::STATUSUP_POPUP_MONEY});
        addChildAt(this, m_cost, {90, 8});
        scheduleUpdate();
        return true;
    }
    using Node::init;

    const std::array<Status, 3>& getStatuses() const { return m_statuses; }
    // Pluses from before the popup. They are the sliders' lower end, so points already given can't
    // be taken back.
    int getLeast(const Status& status) const { return m_before.*status.plus; }
    // Stock and limit both bound the plus: with 10 now, 5 in stock and a limit of 12, the result
    // is min(15, 12) = 12. A plus already above the limit, say 14, yields 14, so the maximum never
    // falls below the minimum.
    int getMost(const Status& status) const {
        const int least = getLeast(status);
        return std::max(least, std::min(least + status.stock, status.most));
    }
    void follow(size_t status, RZSliderPopupItem* slider) { m_sliders[status] = slider; }
    // False when each status lacks either stock or room. It needs just the data from init(), not
    // the sliders.
    bool canGrow() const {
        return std::ranges::any_of(m_statuses, [this](const Status& status) {
            return getMost(status) > getLeast(status);
        });
    }
    // Moves each slider to its own upper end. Coins don't limit this, so the price may exceed what
    // the player has; update() passes that on to the cost row.
    void chooseMost() {
        for (size_t i = 0; i < m_sliders.size(); ++i) {
            m_sliders[i]->getSlider()->setValue(getMost(m_statuses[i]));
        }
    }

    // The sliders hold the whole plus, not the increase, so the old plus is taken off: a slider at
    // 14 over an old plus of 10 adds 4.
    PlusValues getAdded() const {
        PlusValues added;
        for (size_t i = 0; i < m_sliders.size(); ++i) {
            const Status& status = m_statuses[i];
            added.*status.plus = m_sliders[i]->getSettingQuantity() - getLeast(status);
        }
        return added;
    }
    int64_t getCost() const { return getAdded().total() * COINS_PER_STOCKED_PLUS; }

    // With a value of 100, a gain of 2 and an old plus of 10, a slider at 13 means 3 more points:
    // the labels read 106 and +13. An untouched slider leaves the value as init() found it.
    void update(float) override {
        const PlusValues added = getAdded();
        for (size_t i = 0; i < m_statuses.size(); ++i) {
            const Status& status = m_statuses[i];
            const int more = added.*status.plus;
            m_values[i]->setString(std::to_string(status.value + status.gain * more));
            m_pluses[i]->setString("+" + std::to_string(getLeast(status) + more));
        }
        m_cost->showShort(getCost(), getCost() > m_coins);
    }

private:
    int64_t m_coins = 0;
    PlusValues m_before;
    std::array<Status, 3> m_statuses{};
    // Same index as m_statuses; an entry is empty until follow() sets it.
    std::array<engine::Ref<RZSliderPopupItem>, 3> m_sliders;  // in the same popup
    // Children.
    std::array<RZLabelTTF*, 3> m_values{};
    std::array<RZLabelTTF*, 3> m_pluses{};
    GainRow* m_cost = nullptr;
};

// Also registers the new slider with the rows, which is what makes update() and getAdded() work
// for this index.
Node* createSlider(PlusRows& rows, size_t index) {
    const Status& status = rows.getStatuses()[index];
    // May come back empty, in which case the slider is titled with the status name instead of the
    // item's.
    const auto item = CharacterDataFactory::createCharacterDataFromMasterData(status.characterId);
    const int least = rows.getLeast(status);
    auto* slider = RZSliderPopupItem::create(
        UtilityForLayout::safeCreateForCCSprite(
            UtilityForCharacter::getCharacterIconFilename(status.characterId)),
        item ? item->name : status.name->get(),
        {.value = least, .minimum = least, .maximum = rows.getMost(status), .labelOffsetX = -30});
    rows.follow(index, slider);
    const engine::Size size{kWidth, slider->getContentSize().height};
    Node* const row = Node::create();
    row->setContentSize(size);
    addChildAt(row, slider, {size.width / 2, 0}, {0.5f, 0});
    // Caps the printed number alone; the slider's range still comes from the real stock.
    constexpr int kMostShown = 999'999;
    addChildAt(row,
               RZLabelTTF::createNormalFont(
                   formatText(text::STATUSUP_POPUP_STOCK.get(), std::min(status.stock, kMostShown)),
                   FontCodes::FONT_PATTERN_10),
               rzlayout::reinforce_confirm_scene::STATUSUP_POPUP_STOCK_NUM.getCenterPoint());
    return row;
}

}  // namespace

Popup PlusPointPopup::create(const CharacterDataLite& base) const {
    const engine::Ref<PlusRows> rows(engine::make<PlusRows>(base));
    // Captures the rows by reference, which is fine as the helper runs within create() only. The
    // tap callback outlives it and therefore copies the action.
    const auto addButton = [&rows](const char* file, const engine::Point& place,
                                   const std::function<void()>& action) {
        RZMenuItemSprite* button =
            RZMenuItemSprite::create(UtilityForLayout::safeCreateForCCSprite(file));
        button->enableTapAnimation();
        button->setPosition(place);
        constexpr float kHeight = 20;
        // Brings images of different size to one height: one of height 40 gets the scale 0.5.
        button->setScale(kHeight / button->getContentSize().height);
        button->setCallback([action] {
            SoundManager::playTapSE();
            action();
        });
        rows->addChild(UtilityForLayout::packageCommonButton(button, ScreenPopups::BUTTON_PRIORITY),
                       2);
        return button;
    };
    // A plain pointer, because the button hangs below the rows: a Ref held by its callback would
    // make a cycle that keeps both alive.
    RZMenuItemSprite* const most = addButton("common_character_btn_wata_max.png", {196, 10},
                                             [rows = rows.get()] { rows->chooseMost(); });
    if (!rows->canGrow()) {
        most->setEnabled(false);
        most->setColor({128, 128, 128});
    }
    addButton("common_help_btn_simple.png", {242, 10}, help);
    // Has to come before update(0), since createSlider() is what registers the sliders.
    const PopupRow sliders =
        PopupRow::onBlack({createSlider(*rows, 0), createSlider(*rows, 1), createSlider(*rows, 2)});
    // Fills the labels and the price now, so that the popup doesn't open with empty ones.
    rows->update(0);
    // OK holds a Ref to the rows and reads the sliders when it is pressed, so it passes on the
    // player's last setting.
    return {.title = text::STATUSUP_POPUP_TITLE,
            .rows = {lines({rows.get(), sliders}), 8, text::STATUSUP_POPUP_CONFIRM, 8},
            .buttons = {
                Popup::ok([rows, chosen = chosen] { chosen(rows->getAdded(), rows->getCost()); }),
                {.label = rzresource::common::CANCEL_STR, .then = cancelled, .isBack = true}}};
}
