#pragma once

#include <functional>
#include <vector>

#include "data/news/NoticeEntries.h"
#include "scenes/news/CharacterCard.h"
#include "ui/richtext/RZTextArea.h"

class InfoColumn;

// Makes the entries of news pages: each a framed column of pictures, texts and characters.
class NoticeCards {
public:
    static constexpr float WIDTH = 310;

    struct Taps {
        int priority = 0;
        std::function<void(int64_t characterId)> character;
        std::function<void()> editCrews;  // without it nobody is led there
    };
    NoticeCards(float pictureScale, Taps taps)
        : m_pictureScale(pictureScale), m_taps(std::move(taps)) {}

    engine::Node* create(const NoticeEntry& entry);
    // Of the board game's event, with its reward.
    engine::Node* createForBoardGame(const NoticeEntry& entry);
    // Characters with a bonus, and why.
    void addBoost(InfoColumn& column, const NoticeEntry::Boost& boost, const std::string& text);
    void addText(InfoColumn& column, const std::string& text);
    // A tap on him is heard as on any other.
    void addCharacter(InfoColumn& column, CharacterCard card);

    // The piece of a text at a place on the screen that leads somewhere; null for none.
    const TextAreaImageObject* findLink(const engine::Point& inWorld) const;

private:
    void addTitle(InfoColumn& column, const std::string& title) const;
    void addStep(InfoColumn& column, const NoticeEntry::Step& step);

    const float m_pictureScale;
    const Taps m_taps;
    std::vector<engine::Ref<RZTextArea>> m_texts;
};
