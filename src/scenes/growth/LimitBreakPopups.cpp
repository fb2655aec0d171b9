/*
 * Builds the popups that explain, confirm or refuse the opening of limit-break cells, and the
 * popup for the arena limit break. For cells, a CellsText writes gains, needs, coins and items
 * from top to bottom into one column, and its Look decides how much is compared with what the
 * player holds. The signs beside missing coins or items are collected while the column is built,
 * so they can be read and made tappable only afterwards. The arena popup fills a column of its own
 * but shares the item cells. Nothing is spent here: a decision goes back to the screen through the
 * callbacks.
 */
#include "scenes/growth/LimitBreakPopups.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "data/character/ArenaStatus.h"
#include "data/character/CharacterDataDetail.h"
#include "data/growth/ArenaLimitBreakPrice.h"
#include "data/user/UserDataManager.h"
#include "data/user/UserLimitBreakItemManager.h"
#include "db/models/master/arena/MstPiratesLimitBreakAbilityModel.h"
#include "db/models/master/arena/MstPiratesLimitBreakModel.h"
#include "db/models/master/character/MstLimitBreakItemModel.h"
#include "db/models/master/character/MstMaterialGuideModel.h"
#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "text/limit_break_confirm_popup.h"
#include "text/limit_break_detail_popup.h"
#include "text/limit_break_disable_popup.h"
#include "ui/popup/Popup.h"
#include "ui/richtext/RZTextArea.h"
#include "ui/scene/RZNormalScene.h"
#include "ui/scroll/RZSlideText.h"
#include "ui/util/InfoColumn.h"
#include "ui/util/NodeTree.h"
#include "ui/util/UtilityForLayout.h"

using engine::Node;
using engine::Sprite;
using Item = MstLimitBreakItemModel;
using rzresource::StringResource;
using UtilityForKorvel::addChildAt;
using UtilityForLayout::safeCreateForCCSprite;
namespace asked = rzresource::limit_break_confirm_popup;
namespace shown = rzresource::limit_break_detail_popup;
namespace missing = rzresource::limit_break_disable_popup;

namespace {

constexpr float kWidth = 260;
constexpr float kMostHeight = 250;
// Caps only the number that is printed, while the comparison for the red colour uses the true
// count. With 120,000 held, the cell prints 99999.
constexpr int kMostShown = 99'999;
constexpr auto kHighlight = FontCodes::FONT_COLOR_DARK_GREEN;

int countItem(int64_t item) {
    return UserLimitBreakItemManager::getInstance().getLimitBreakItemQuantity(item);
}

// Looks through the ordinary items first, then through those for extensions. An id in neither list
// gives an empty file name, which createItem() passes on as it is.
std::string getPicture(int64_t id) {
    for (const auto& items :
         {Item::getAllLimitBreakItemModels(), Item::getAllExtensionItemModels()}) {
        const auto found =
            std::ranges::find_if(items, [id](const Item& item) { return item.uniqueId == id; });
        if (found != items.end()) {
            return found->thumbnailImageFileName;
        }
    }
    return "";
}

// Red where he has less.
std::string createNeed(int needed, int held) {
    const std::string number = std::to_string(needed);
    // The closing tag goes back to colour 1, so that what the caller appends is not red as well. 5
    // needed and 3 held give "<col=3>5<col=1>", while 5 needed and 5 held give a plain "5".
    return held < needed ? "<col=3>" + number + "<col=1>" : number;
}

// An item with how many are needed and held. "guide" lies under it where some are missing.
Node* createItem(const std::string& picture, int needed, std::optional<int> held,
                 Node* guide = nullptr) {
    constexpr engine::Size kCell{54, 56};
    Node* cell = Node::create();
    cell->setContentSize(kCell);
    Sprite* icon = safeCreateForCCSprite(picture);
    icon->setScale(0.6f);
    addChildAt(cell, icon, {kCell.width / 2, 38});
    // Without a held count the cell shows just the need, and nothing can turn red. For 5 needed
    // and 3 held it reads "5/3" with the 5 in red.
    const std::string count =
        held ? createNeed(needed, *held) + "/" + std::to_string(std::min(*held, kMostShown))
             : std::to_string(needed);
    addChildAt(
        cell,
        RZTextArea::createTextAreaAutoResizeHeight(
            count, kCell.width,
            {.pattern = FontCodes::FONT_PATTERN_10, .alignment = FontCodes::FONT_ALIGNMENT_CENTER}),
        {kCell.width / 2, 16});
    if (guide) {
        guide->setScale(0.7f);
        addChildAt(cell, guide, {kCell.width / 2, 4});
    }
    return cell;
}

// Makes a new sign at each call, because each one gets its own place in the column and its own
// item id in m_guides.
Node* createGuideSign() {
    return safeCreateForCCSprite("UI_CharacterCommon_btn_get.png");
}

// A line of text with a sign beside it.
Node* createBeside(const std::string& words, Node* sign) {
    constexpr float kGap = 7;
    constexpr float kScale = 0.8f;
    sign->setScale(kScale);
    // The content size does not include the scale, so it is applied by hand. A sign 50 wide counts
    // as 40, which leaves 260 - 40 - 7 = 213 for the text.
    const engine::Size size = sign->getContentSize() * kScale;
    const int width = static_cast<int>(kWidth - size.width - kGap);
    RZSlideText* const line = RZSlideText::create(words, {.width = width, .height = 20});
    line->startInnerScheduler();
    Node* const row = Node::create();
    // The row is as wide as the text that is displayed, not as the room it was given, so the sign
    // follows a short text directly instead of standing at the far edge.
    row->setContentSize({line->getDisplaySentenceWidth() + kGap + size.width, size.height});
    addChildAt(row, line, {0, size.height / 2}, {0, 0.5f});
    addChildAt(row, sign, {row->getContentSize().width, size.height / 2}, {1, 0.5f});
    return row;
}

// ---- cells --------------------------------------------------------------------------------------

// Descriptions may bring colours of their own.
std::string withoutColors(std::string text) {
    // Cuts out each "<col=" that is followed by digits and ">", so that the text takes the colour
    // the popup gives it: "a<col=3>b<col=1>" becomes "ab". "begin" stays where it is after a cut,
    // because the next tag may have moved up to that very place.
    constexpr std::string_view kTag = "<col=";
    for (size_t begin = 0; (begin = text.find(kTag, begin)) != std::string::npos;) {
        const size_t end = text.find_first_not_of("0123456789", begin + kTag.size());
        // Something like "<col=x>", or a tag the text breaks off in, is no complete colour tag. It
        // stays in the text and the search goes on behind it, as it would otherwise find the same
        // place for ever.
        if (end == std::string::npos || text[end] != '>') {
            begin += kTag.size();
        } else {
            text.erase(begin, end + 1 - begin);
        }
    }
    return text;
}

// Explained describes a cell without looking at what the player holds. Asked shows values before
// and after, and what is held. Short greys the gains, marks what is missing in red and offers
// signs to the guide.
enum class Look { Explained, Asked, Short };

// Good for a single build(), since the column and the guides are filled as it goes. It keeps
// references into the character and the cells, so both must outlive it, and the character must not
// be null.
class CellsText {
public:
    CellsText(Look look, const LimitBreakPopups::Character& character,
              const LimitBreakPopups::Cells& cells)
        : m_look(look), m_character(*character), m_price(cells.price), m_gain(cells.gain) {}

    // The calls run in the order in which the parts appear. There is no separator before the
    // items, as addItems() brings its own and leaves it out when no items are needed.
    Node* build() {
        addGain();
        m_column.addBlackGround();
        addSeparator();
        addNeeds();
        addSeparator();
        addCoins();
        addItems();
        return m_column.build();
    }
    // Item ids of the signs that lead to the guide.
    const std::vector<std::pair<Node*, int64_t>>& getGuides() const { return m_guides; }

private:
    void add(const std::string& words, FontCodes::FONT_COLOR color = FontCodes::FONT_COLOR_NORMAL) {
        m_column.addText(words, FontCodes::FONT_PATTERN_12, color);
    }
    void addGain();
    void addFigure(int gain, int now, const StringResource& change, const StringResource& alone);
    void addSeparator() { m_column.addPicture("common_line_small.png"); }
    void addSkills(const StringResource& heading, const std::vector<std::string>& skills);
    // The colour of what the cells give.
    FontCodes::FONT_COLOR getColor() const {
        // One colour for all gains of a popup: grey while something is missing, otherwise the
        // highlight.
        return m_look == Look::Short ? FontCodes::FONT_COLOR_DARK_GREY : kHighlight;
    }
    void addNeeds();
    void addCoins();
    void addItems();

    const Look m_look;
    const CharacterDataDetail& m_character;
    const LimitBreakBoard::Price& m_price;
    const LimitBreakMapCellAcquirement& m_gain;
    InfoColumn m_column{kWidth, FontCodes::FONT_ALIGNMENT_CENTER};
    bool m_needsLine = false;  // between figures and groups of skills
    // Filled by addCoins() and addItems() in the Short look only, so it is empty before build()
    // and in the other looks.
    std::vector<std::pair<Node*, int64_t>> m_guides;
};

// "gain" is the signed change and "now" the value before it. A health of 1000 with a gain of 50 is
// asked as 1000 and 1050; the other looks print just the 50.
void CellsText::addFigure(int gain, int now, const StringResource& change,
                          const StringResource& alone) {
    if (gain == 0) {
        return;
    }
    m_needsLine = true;
    if (m_look == Look::Asked) {
        add(formatText(change.get(), now, now + gain));
    } else {
        // Skill turns come in as a negative gain, and the text for a gain alone takes the bare
        // amount: -2 is printed as 2.
        add(formatText(alone.get(), std::abs(gain)), getColor());
    }
}

void CellsText::addSkills(const StringResource& heading, const std::vector<std::string>& skills) {
    if (skills.empty()) {
        return;
    }
    // Tells whether anything stands above and notes that from now on something does. The first
    // group after no figures gets no line, and each later group gets one.
    if (std::exchange(m_needsLine, true)) {
        addSeparator();
    }
    // The explanation of a single cell has a heading already.
    if (m_look != Look::Explained) {
        add(heading, m_look == Look::Short ? getColor() : FontCodes::FONT_COLOR_NORMAL);
    }
    for (const std::string& skill : skills) {
        add(skill, getColor());
    }
}

// Adds figures first, then leader, member and potential skills. m_needsLine passes from one group
// to the next, so a new group belongs in this order and should go through addSkills().
void CellsText::addGain() {
    if (m_gain.extension) {
        add(asked::EXTENSION_LABEL,
            m_look == Look::Asked ? FontCodes::FONT_COLOR_NORMAL : getColor());
        // The label of an extension counts as a line of its own, so the first group of skills is
        // parted from it even where no figure follows.
        m_needsLine = true;
    } else {
        m_column.addHeading(asked::ACQUIRE_ABILITY);
    }
    const CharacterDataDetail& now = m_character;
    addFigure(m_gain.plusStamina, now.health, asked::HEALTH_PLUS_LABEL, shown::HEALTH_PLUS_LABEL);
    addFigure(m_gain.plusAttack, now.attackDamage, asked::ATTACK_PLUS_LABEL,
              shown::ATTACK_PLUS_LABEL);
    addFigure(m_gain.plusHealing, now.restoration, asked::RESTRATION_PLUS_LABEL,
              shown::RESTORATION_PLUS_LABEL);
    addFigure(m_gain.plusOptionSkill, now.getMaxOptionSkillCount(), asked::ABILITY_COUNT_PLUS_LABEL,
              shown::ABILITY_NUM_PLUS_LABEL);
    // No special skill is ready in less than a turn.
    const int turns = m_look == Look::Asked
                          ? std::min(m_gain.plusSkillInterval, std::max(now.abilityTurn - 1, 0))
                          : m_gain.plusSkillInterval;
    addFigure(-turns, now.abilityTurn, asked::SKILL_TURN_PLUS_LABEL, shown::SKILL_TURN_PLUS_LABEL);
    // Reached when the cap has eaten the whole reduction, as with a skill that takes 1 turn
    // already. addFigure() prints nothing for 0, so the line "1 to 1" is written here; otherwise
    // the gain would seem to be missing.
    if (turns == 0 && m_gain.plusSkillInterval > 0) {
        add(formatText(asked::SKILL_TURN_PLUS_LABEL.get(), now.abilityTurn, now.abilityTurn));
        m_needsLine = true;
    }

    std::vector<std::string> skills;
    // Leaves out a skill that was not found. The colours are taken from the description alone, so
    // a colour in "sign" survives.
    const auto take = [&skills](const std::optional<SkillInfo>& skill,
                                const std::string& sign = "") {
        if (skill) {
            skills.push_back(sign + withoutColors(skill->description));
        }
    };
    // An id of 0 means that the leader skill stays. When asked, the present skill comes first, in
    // colour 1, and the new one after it; a character without a leader skill gets just the second
    // line.
    if (m_gain.updateLeaderSkillId > 0) {
        const bool isAsked = m_look == Look::Asked;
        if (isAsked) {
            take(now.leaderSkill, "<col=1>" + std::string(asked::SKILL_BEFORE.get()));
        }
        take(SkillInfo::leaderSkill(m_gain.updateLeaderSkillId),
             isAsked ? asked::SKILL_AFTER.get() : std::string());
    }
    // Hands the list over and leaves an empty one behind, so that the next group does not repeat
    // these skills.
    addSkills(asked::UPDATE_LEADER_SKILL, std::exchange(skills, {}));
    for (const int id : m_gain.updateMemberSkillIds) {
        if (id > 0) {
            take(SkillInfo::memberSkill(id));
        }
    }
    addSkills(asked::MEMBER_SKILL_PLUS_LABEL, std::exchange(skills, {}));
    for (size_t slot = 0; slot < m_gain.potentialSkills.size(); ++slot) {
        // The cells say which slots they open, and the character says which skill sits there. The
        // character needs at least as many slots as the gain lists; a slot without a skill is
        // passed over.
        if (m_gain.potentialSkills[slot] && now.potentialSkills[slot].id > 0) {
            take(SkillInfo::potentialSkill(now.potentialSkills[slot].id, 1));
        }
    }
    addSkills(asked::POTENTIAL_SKILL, skills);
}

// Level and proficiency are both listed even if just one of them, or neither, is what is missing.
// The Short look adds the present value and turns the need red where it is not reached.
void CellsText::addNeeds() {
    const auto addNeed = [this](const StringResource& name, int needed, int held) {
        if (m_look != Look::Short) {
            add(name.get() + std::to_string(needed));
            return;
        }
        add(name.get() + createNeed(needed, held) +
            formatText(missing::CHARACTER_LEBEL_LABEL.get(), held));
    };
    addNeed(asked::REQUIRED_LEBEL_TEXT_LABEL, m_price.level, m_character.level);
    addNeed(asked::REQUIRED_PROFICIENCY_TEXT_LABEL, m_price.proficiency, m_character.proficiency);
}

void CellsText::addCoins() {
    const int64_t coins = UserDataManager::getInstance().createUserData().getCoin();
    if (m_look == Look::Short && coins < m_price.coins) {
        Node* const sign = createGuideSign();
        // Coins have no item id, so 0 stands for them in the guides.
        m_guides.emplace_back(sign, 0);
        m_column.addNode(
            createBeside(formatText(missing::HAVE_NOT_ENOUGH_MONEY.get(), m_price.coins), sign));
        return;
    }
    // Also used for a mere explanation, where the coins were not compared with the price.
    add(formatText(missing::HAVE_ENOUGH_MONEY.get(), m_price.coins));
    if (m_look == Look::Asked) {
        // 5000 coins and a price of 1200 leave 3800.
        add(formatText(asked::REMAIN_MONEY_LABEL.get(), coins - m_price.coins));
    }
}

void CellsText::addItems() {
    if (m_price.items.empty()) {
        return;
    }
    m_column.addPicture("common_line_small.png");
    add(asked::REQUIRED_ITEMS_TITLE);
    std::vector<Node*> icons;
    for (const auto& [id, needed] : m_price.items) {
        using Guide = MstMaterialGuideMaterialModel;
        Node* guide = nullptr;
        // A sign needs both a shortfall and an entry in the guide for this item; without the entry
        // the red number is the only hint.
        if (m_look == Look::Short && countItem(id) < needed &&
            MstMaterialGuideModel::isExistMaterialCategoryModel(
                Item::isExtensionItem(id) ? Guide::CONTENT_TYPE_LIMIT_BREAK_EXTENSION
                                          : Guide::CONTENT_TYPE_LIMIT_BREAK,
                id)) {
            guide = createGuideSign();
            m_guides.emplace_back(guide, id);
        }
        icons.push_back(createItem(
            getPicture(id), needed,
            m_look == Look::Explained ? std::nullopt : std::optional(countItem(id)), guide));
    }
    m_column.addIcons(icons);
}

}  // namespace

namespace LimitBreakPopups {

void explain(RZNormalScene& screen, const Character& character, const Cells& cells,
             const std::string& title) {
    Node* const body = CellsText(Look::Explained, character, cells).build();
    screen.popups().show({.title = title,
                          .rows = {8, PopupRow::scrolled(body, kMostHeight)},
                          .buttons = {{shown::CLOSE_BUTTON}}});
}

void confirm(RZNormalScene& screen, const Character& character, const Cells& cells,
             std::function<void()> yes) {
    Node* const body = CellsText(Look::Asked, character, cells).build();
    screen.popups().show({.title = cells.gain.extension ? asked::CONFIRM_LIMIT_BREAK_EXTENSION
                                                        : asked::CONFIRM_LIMIT_BREAK,
                          .rows = {8, PopupRow::scrolled(body, kMostHeight)},
                          .buttons = {Popup::yes(std::move(yes)), Popup::no()}});
}

void showShortage(RZNormalScene& screen, const Character& character, const Cells& cells,
                  Guide guide) {
    // Needs a name, unlike in the other two popups, because the guides are read after build() has
    // filled them.
    CellsText words(Look::Short, character, cells);
    Node* const body = words.build();
    std::vector<ScrolledTaps::Area> taps;
    for (const auto& [sign, item] : words.getGuides()) {
        // Each tap gets its own copy of the callback and the id, since it may come long after this
        // function has returned.
        taps.push_back({sign, screen.popups().closing([guide, item] { guide(item); })});
    }
    screen.popups().show({.title = cells.gain.extension ? missing::DISABLE_LIMIT_BREAK_EXTENSION
                                                        : missing::DISABLE_LIMIT_BREAK,
                          .rows = {8, PopupRow::scrolled(body, kMostHeight, taps)},
                          .buttons = {{missing::CLOSE_BUTTON}}});
}

// ---- the arena ----------------------------------------------------------------------------------

namespace {

// Turns coefficients into percentages: 1.15 is shown as +15%. For the charge interval less is
// better, so the difference is taken the other way round, and 0.9 is shown as -10%.
void addArenaFigures(InfoColumn& column, const MstPiratesLimitBreakModel& model) {
    const std::tuple<const StringResource&, double, const char*> lines[] = {
        {asked::PIRATES_LIMIT_BREAK_STAMINA_LABEL, model.staminaCoefficient - 1, "%s +%d%%"},
        {asked::PIRATES_LIMIT_BREAK_ATTACK_LABEL, model.attackCoefficient - 1, "%s +%d%%"},
        {asked::PIRATES_LIMIT_BREAK_RESTORATION_LABEL, model.healingCoefficient - 1, "%s +%d%%"},
        {asked::PIRATES_LIMIT_BREAK_DEFENSE_LABEL, model.defenseCoefficient - 1, "%s +%d%%"},
        {asked::PIRATES_LIMIT_BREAK_SPEED_LABEL, model.speedCoefficient - 1, "%s +%d%%"},
        {asked::PIRATES_LIMIT_BREAK_CHARGE_INTERVAL_TIME_LABEL,
         1 - model.chargeIntervalTimeCoefficient, "%s -%d%%"},
    };
    bool isBegun = false;
    for (const auto& [name, gain, format] : lines) {
        // Rounds instead of cutting off, because 1.15 - 1 is slightly less than 0.15 in floating
        // point and would come out as 14. What rounds to 0 gets no line.
        const int percent = static_cast<int>(std::lround(gain * 100));
        if (percent == 0) {
            continue;
        }
        // The heading waits for the first figure, so a model that changes none of them leaves no
        // heading without content.
        if (!std::exchange(isBegun, true)) {
            column.addHeading(asked::PIRATES_LIMIT_BREAK_STATUS_LABEL);
        }
        column.addText(formatText(format, name.get(), percent), FontCodes::FONT_PATTERN_12,
                       kHighlight);
    }
}

void addArenaAbilities(InfoColumn& column, const CharacterDataDetail& character) {
    std::vector<const CharacterDataDetail*> forms;
    // A character with two versus forms has an ability for each form, and the character's own
    // ability id is not used then.
    if (character.hasVersusChildCharacters) {
        forms = {character.getChildCharacterAt(0), character.getChildCharacterAt(1)};
    } else {
        forms = {&character};
    }
    bool isBegun = false;
    for (const CharacterDataDetail* form : forms) {
        // Goes from the form to its limit break and on to the ability. A form that is missing, or
        // lacks either of the two, is passed over.
        const auto gift = form ? MstPiratesLimitBreakAbilityModel::loadByPiratesLimitBreakAbilityId(
                                     form->piratesLimitBreakAbilityId)
                               : std::nullopt;
        const auto ability =
            gift ? SkillInfo::piratesAbility(gift->piratesAbilityId) : std::nullopt;
        if (!ability) {
            continue;
        }
        if (!std::exchange(isBegun, true)) {
            column.addHeading(asked::PIRATES_LIMIT_BREAK_ADD_ABILITY_LABEL);
        }
        // Depends on the number of forms, not of abilities found: with two forms the name is shown
        // even if only one of them gains something.
        if (forms.size() > 1) {
            column.addText(form->name);
        }
        constexpr float kTextWidth = 250;
        column.addNode(
            RZTextArea::createTextAreaAutoResizeHeight(ability->description, kTextWidth,
                                                       {.pattern = FontCodes::FONT_PATTERN_12}),
            4);
    }
}

}  // namespace

void askForArena(RZNormalScene& screen, const Character& character, std::function<void()> yes) {
    const auto model = MstPiratesLimitBreakModel::loadByPiratesLimitBreakAbilityId(
        character->piratesLimitBreakAbilityId);
    // Without a limit break for this character no popup appears, and "yes" is never called.
    if (!model) {
        return;
    }
    const bool isDone = character->piratesLimitBreakStatus >= PIRATES_LIMIT_BREAK_DONE;
    const int level = model->requireCharacterLevel;
    const auto price = getArenaLimitBreakPrice(*character);
    const bool lacksItems = std::ranges::any_of(
        price, [](const ArenaLimitBreakItem& item) { return countItem(item.id) < item.count; });
    const bool lacksLevel = character->level < level;

    InfoColumn column(kWidth, FontCodes::FONT_ALIGNMENT_CENTER);
    addArenaFigures(column, *model);
    addArenaAbilities(column, *character);
    column.addBlackGround();
    column.addPicture("common_line_small.png");
    column.addText(asked::PIRATES_LIMIT_BREAK_UNLOCK_LEVEL_LABEL.get() + std::to_string(level));
    const auto warn = [&column](const StringResource& words) {
        column.addText(words, FontCodes::FONT_PATTERN_10, FontCodes::FONT_COLOR_RED);
    };
    if (lacksLevel && !isDone) {
        warn(asked::PIRATES_LIMIT_BREAK_NOT_ENOUGH_LEVEL_LABEL);
    }
    column.addPicture("common_line_small.png");
    column.addText(asked::PIRATES_LIMIT_BREAK_REQUIRED_ITEMS_TITLE);
    std::vector<Node*> icons;
    for (const ArenaLimitBreakItem& item : price) {
        // Once the limit break is done, the items are listed without what is held, so no number
        // turns red.
        icons.push_back(createItem(Item::getItemModel(item.type, item.id).thumbnailImageFileName,
                                   item.count,
                                   isDone ? std::nullopt : std::optional(countItem(item.id))));
    }
    column.addIcons(icons);
    if (lacksItems && !isDone) {
        warn(asked::PIRATES_LIMIT_BREAK_NOT_ENOUGH_ITEMS_LABEL);
    }

    PopupButton decide = Popup::yes(std::move(yes));
    // Settled when the popup is built: level and items are not looked up again while it is open.
    decide.when = [canOpen = !lacksLevel && !lacksItems] { return canOpen; };
    Popup popup{.title = isDone ? asked::PIRATES_LIMIT_BREAK_TITLE_UNLOCKED_LABEL
                                : asked::PIRATES_LIMIT_BREAK_TITLE_ENABLE_LABEL,
                .rows = {8, PopupRow::scrolled(column.build(), kMostHeight)},
                .buttons = {decide, Popup::no()}};
    // Replaces both buttons, so nothing can call "yes" for a limit break that is done.
    if (isDone) {
        popup.buttons = {Popup::close()};
    }
    screen.popups().show(popup);
}

}  // namespace LimitBreakPopups
