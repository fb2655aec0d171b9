/*
 * Builds a node that lays out a character's picture, skills, figures and potential as one tall
 * column. The data is looked up once in create and kept read-only in m_character, which stays the
 * whole character throughout. showForm makes the column anew for the whole or for one member, and
 * the button that leads to the next form lies inside that same column. The helpers append to an
 * InfoColumn from top to bottom, so the order of the calls is the order on the screen.
 */
#include "scenes/news/RewardCharacterCard.h"

#include "db/master/MstPotentialSkillGroup.h"
#include "db/models/Rows.h"
#include "db/models/master/character/MstExceedTrademarkSkillModel.h"
#include "db/models/master/character/MstPotentialSkillModel.h"
#include "db/models/master/character/MstSupportSkillEffectModel.h"
#include "db/models/master/character/MstSupportSkillModel.h"
#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "sound/SoundManager.h"
#include "text/misc_menu.h"
#include "ui/character/CharacterVisit.h"
#include "ui/character/RZCharacterIconSprite.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/layout/steering_information.h"
#include "ui/richtext/RZTextArea.h"
#include "ui/util/InfoColumn.h"
#include "ui/util/UtilityForCharacter.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/ListButtons.h"
#include "ui/widgets/RZMenuItemSprite.h"

using engine::Node;
using namespace rzresource::misc_menu;

namespace {

constexpr float kRewardFigureHeight = 200;
constexpr float kTextWidth = 260;
constexpr auto kFont = FontCodes::FONT_PATTERN_11;

// A section without text loses its title too, so callers may pass a description that turns out
// empty.
void addSection(InfoColumn& column, const std::string& title, const std::string& text) {
    if (text.empty()) {
        return;
    }
    column.addText(title, kFont, FontCodes::FONT_COLOR_ORANGE);
    column.addNode(
        RZTextArea::createTextAreaAutoResizeHeight(text, kTextWidth, {.pattern = kFont}));
}

// Name and subName are joined with no space between them. A skill with an empty description
// vanishes together with its name, because addSection drops both.
void addSkill(InfoColumn& column, const std::string& title, const std::optional<SkillInfo>& skill) {
    if (skill) {
        addSection(column, title + " " + skill->name + skill->subName, skill->description);
    }
}

// As high as a line.
Node* createSign(const std::string& file) {
    constexpr engine::Size kSign{18, 18};
    engine::Sprite* picture = UtilityForLayout::safeCreateForCCSprite(file);
    // The scale goes by height alone: a picture 36 high gets 18 / 36 = 0.5. The lower bound of 1
    // keeps a picture without height from dividing by zero.
    picture->setScale(kSign.height / std::max(picture->getContentSize().height, 1.f));
    picture->setPosition({kSign.width / 2, kSign.height / 2});
    // The wrapper measures 18 by 18 whatever the picture does, since the scale is set on the child
    // and not on the sign.
    Node* sign = Node::create();
    sign->setContentSize(kSign);
    sign->addChild(picture);
    return sign;
}

std::string figure(const std::string& name, int value) {
    return name + std::to_string(value);
}

}  // namespace

RewardCharacterCard* RewardCharacterCard::create(int characterId, const std::string& title,
                                                 int touchPriority) {
    // The pointer is moved into the card, which shares the data for its whole life; the button
    // needs it later to build the other forms.
    auto character = CharacterVisit::highest().ofKind(characterId).character;
    return character ? engine::make<RewardCharacterCard>(std::move(character), title, touchPriority)
                     : nullptr;
}

bool RewardCharacterCard::init(std::shared_ptr<const CharacterDataDetail> character,
                               const std::string& title, int touchPriority) {
    // showForm reads these three members, so they are set before it is called.
    m_character = std::move(character);
    m_title = title;
    m_touchPriority = touchPriority;
    showForm(0);
    return Node::init();
}

// Replaces the content by that of one form. With two members the valid values are 0, 1 and 2; a
// greater one is ignored and the old content stays.
void RewardCharacterCard::showForm(size_t form) {
    if (form > m_character->childCharacters.size()) {
        return;
    }
    // The button counts on from this value.
    m_form = form;
    // Members are counted from 1 here but stored from 0, so form 2 is childCharacters[1].
    const CharacterDataDetail& shown =
        form == 0 ? *m_character : m_character->childCharacters[form - 1];
    InfoColumn column(WIDTH);
    column.addPicture(m_title, 4);
    addHead(column, shown);
    // Level and turn come from the whole character and stay the same when the form changes.
    // Without an ability the line ends after the level.
    column.addText(figure(MAP_GAME_REWARD_CHARACTER_MAX_LV, m_character->level) +
                       (m_character->ability ? "  " + figure(MAP_GAME_REWARD_CHARACTER_SKILL_TURN,
                                                             m_character->ability->turn)
                                             : ""),
                   kFont);
    addSkills(column, shown);
    addFigures(column, shown);
    addPotential(column);
    // The first support skill stands for them all, and its effect is described at its highest
    // level.
    if (!m_character->supportSkills.empty()) {
        const int id = m_character->supportSkills.front().id;
        addSection(column, MAP_GAME_REWARD_CHARACTER_SUPPORT_TARGET,
                   MstSupportSkillModel::getSupportTargetDescription(id));
        addSection(column, MAP_GAME_REWARD_CHARACTER_SUPPORT_EFFECT,
                   MstSupportSkillEffectModel::getDescription(
                       id, MstSupportSkillModel::getSupportSkillMaxLevel(id)));
    }
    // An id of 0 or less means that he has no such skill.
    if (const int id = m_character->exceedTrademarkSkillId; id > 0) {
        addSection(column, MAP_GAME_REWARD_CHARACTER_EXCEED_ATTRIBUTE_SKILL_CONDITION,
                   MstExceedTrademarkSkillModel::getConditionDescription(id));
        addSection(column, MAP_GAME_REWARD_CHARACTER_EXCEED_ATTRIBUTE_SKILL_EFFECT,
                   MstExceedTrademarkSkillModel::getEffectDescription(id));
    }
    // The old form has to go before the pointer is overwritten, or it would remain as a child with
    // nothing left to remove it by. On the first call there is none.
    if (m_content) {
        m_content->removeFromParent();
    }
    m_content = column.build();
    m_content->setAnchorPoint({0, 0});
    m_content->setPosition({0, 0});
    addChild(m_content);
    // The forms can differ in height, so the size of the card is taken over again after a change.
    setContentSize(m_content->getContentSize());
}

// Names, face and types belong to the form being shown, while the big picture is that of the whole
// character.
void RewardCharacterCard::addHead(InfoColumn& column, const CharacterDataDetail& shown) {
    if (!shown.subName.empty()) {
        column.addNode(RZLabelTTF::createNormalFont(shown.subName, FontCodes::FONT_PATTERN_10), 2);
    }
    column.addNode(RZLabelTTF::createNormalFont(shown.name, FontCodes::FONT_PATTERN_16_B), 2);

    // The place has a fixed height, so the rows below do not move when the picture is missing or
    // of another size.
    Node* place = Node::create();
    place->setContentSize({WIDTH, kRewardFigureHeight});
    engine::Sprite* portrait =
        UtilityForCharacter::createCharacterEntireSprite(m_character->characterId);
    // The replacement may be empty as well, which is why the height is checked once more before it
    // divides.
    if (!portrait || portrait->getContentSize().height == 0) {
        portrait = UtilityForLayout::safeCreateForCCSprite("mapbattle_info_chara_pist_cs.png");
    }
    if (portrait->getContentSize().height > 0) {
        // A picture 800 high is scaled by 200 / 800 = 0.25; its width follows and is not limited.
        portrait->setScale(kRewardFigureHeight / portrait->getContentSize().height);
        portrait->setPosition({WIDTH / 2, kRewardFigureHeight / 2});
        place->addChild(portrait);
    }
    // Null nodes are passed over, so an icon or a name that can't be made is left out.
    const auto put = [place](Node* node, const engine::Point& at) {
        if (node) {
            node->setPosition(at);
            place->addChild(node);
        }
    };
    constexpr float kIconScale = 0.714f;
    RZCharacterIconSprite* face =
        UtilityForCharacter::createNormalCharacterIconSprite(shown.characterId);
    face->setScale(kIconScale);
    put(face, {40, 170});
    float y = 130;
    // The first type stands at 130, the second at 116. y moves on only for a type above 0, so a
    // missing first type leaves no gap.
    for (const int type : {shown.characterType, shown.subCharacterType}) {
        if (type > 0) {
            put(UtilityForCharacter::createCharacterTypeIcon(type), {24, y});
            put(UtilityForCharacter::createCharacterTypeName(type), {54, y});
            y -= 14;
        }
    }
    // A character without members has a single form and gets no button.
    if (!m_character->childCharacters.empty()) {
        RZMenuItemSprite* change =
            RZMenuItemSprite::createWithFileName("common_button_charachange.png");
        if (change) {
            change->setTapGuardEnabled(false);
            change->setCallback([this] {
                SoundManager::playTapSE();
                // There is one form more than there are members. With two members the taps lead
                // through 0, 1, 2 and back to 0, as (2 + 1) % 3 is 0.
                showForm((m_form + 1) % (m_character->childCharacters.size() + 1));
            });
            change->setPosition({WIDTH - 45, 170});
            // The order of 1 lifts the button above the picture and the icons, which are added
            // without one.
            place->addChild(packageListButtons({change}, m_touchPriority), 1);
        }
    }
    column.addNode(place, 4);
}

// The special and the change effect are always those of the whole character.
void RewardCharacterCard::addSkills(InfoColumn& column, const CharacterDataDetail& shown) const {
    addSkill(column, MAP_GAME_REWARD_CHARACTER_SKILL, m_character->ability);
    // The leader skill and the member skills follow the form being shown. Both member skills bear
    // the same title, and an absent one takes no room.
    addSkill(column, MAP_GAME_REWARD_CHARACTER_LEADER_SKILL, shown.leaderSkill);
    addSkill(column, MAP_GAME_REWARD_CHARACTER_MEMBER_SKILL, shown.firstMemberSkill);
    addSkill(column, MAP_GAME_REWARD_CHARACTER_MEMBER_SKILL, shown.secondMemberSkill);
    addSkill(column, MAP_GAME_REWARD_CHARACTER_CHANGE_SKILL, m_character->changeSkill);
}

// Health, restoration, power and combo are those of the shown form; slots and cost are those of
// the whole. The slots are a sum: 5 of his own and 2 from the limit break are shown as 7.
void RewardCharacterCard::addFigures(InfoColumn& column, const CharacterDataDetail& shown) const {
    const std::string rows[] = {
        figure(MAP_GAME_REWARD_CHARACTER_MAX_HEALTH, shown.health) + "  " +
            figure(MAP_GAME_REWARD_CHARACTER_MAX_RESTORATION, shown.restoration),
        figure(MAP_GAME_REWARD_CHARACTER_MAX_POWER, shown.attackDamage) + "  " +
            figure(MAP_GAME_REWARD_CHARACTER_COMBO, shown.comboNum),
        figure(MAP_GAME_REWARD_CHARACTER_MAX_SLOT,
               m_character->maxOptionSkill + m_character->teamSkillCountLimitBreakPlus) +
            "  " + figure(MAP_GAME_REWARD_CHARACTER_COST, m_character->cost)};
    column.addPicture("mapbattle_info_chara_line.png", 4);
    for (const std::string& row : rows) {
        column.addText(row, kFont);
    }
    column.addPicture("mapbattle_info_chara_line.png", 4);
}

void RewardCharacterCard::addPotential(InfoColumn& column) const {
    // The title waits for the first row that is really shown, so a character whose entries are all
    // skipped gets no lone title.
    bool hasTitle = false;
    for (const PotentialSkill& skill : m_character->potentialSkills) {
        // An id of -1 marks an entry without a skill.
        if (skill.id == -1) {
            continue;
        }
        // exchange gives back the old value: false on the first row, which writes the title, and
        // true on later ones.
        if (!std::exchange(hasTitle, true)) {
            column.addText(MAP_GAME_REWARD_CHARACTER_POTENTIALSKILL, kFont,
                           FontCodes::FONT_COLOR_ORANGE);
        }
        using Group = masterdb9::MstPotentialSkillGroup;
        // The group, not the single skill, decides both the picture and the name: group 7 loads
        // potentialskill_icon_s_007.png.
        const int id = MstPotentialSkillModel::getPotentialSkillGroupId(skill.id);
        const auto group = findRows<Group>(Group::UniqueId == id).first();
        // At level 0 the bare frame takes the place of the icon, but the name is still written. A
        // group that the master data lack gives an empty name.
        column.addRow(createSign(skill.level > 0 ? formatText("potentialskill_icon_s_%03d.png", id)
                                                 : "potentialskill_iconframe.png"),
                      group ? group->name.value() : "");
    }
}
