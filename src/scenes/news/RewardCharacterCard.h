#pragma once

#include <memory>

#include "data/character/CharacterDataDetail.h"
#include "engine/Node.h"

class InfoColumn;

// All about a character that can be won, as he is at his highest. One that consists of others shows
// them in turn, by a button.
class RewardCharacterCard : public engine::Node {
public:
    static constexpr float WIDTH = 310;

    // Null when the master data lack him. The title is a picture.
    static RewardCharacterCard* create(int characterId, const std::string& title,
                                       int touchPriority);
    bool init(std::shared_ptr<const CharacterDataDetail> character, const std::string& title,
              int touchPriority);
    using Node::init;

    // 0 is the whole, then come its members.
    void showForm(size_t form);

private:
    void addHead(InfoColumn& column, const CharacterDataDetail& shown);
    void addSkills(InfoColumn& column, const CharacterDataDetail& shown) const;
    void addFigures(InfoColumn& column, const CharacterDataDetail& shown) const;
    void addPotential(InfoColumn& column) const;

    std::shared_ptr<const CharacterDataDetail> m_character;
    std::string m_title;
    int m_touchPriority = 0;
    size_t m_form = 0;
    engine::Node* m_content = nullptr;  // a child
};
