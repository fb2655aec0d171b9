#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "scenes/home/MyPageBalloonLayer.h"

namespace engine {
class NineSlice;
}

// Says one short note after the other, one each time that it comes.
class MyPageEventBalloonLayer : public MyPageBalloonLayer {
public:
    struct Note {
        std::string text;
        int64_t errandId = 0;
        float seconds = 3;
    };

    // Null without notes. "tapped" gets the errand of the note.
    static MyPageEventBalloonLayer* create(std::vector<Note> notes,
                                           std::function<void(int64_t errandId)> tapped,
                                           std::function<void()> ended, int priority);
    bool init(std::vector<Note> notes, std::function<void(int64_t errandId)> tapped,
              std::function<void()> ended, int priority);
    using Node::init;

    // The note that it has said last.
    size_t getCurrent() const { return m_current; }

private:
    void open() override;
    void close() override;
    void hide() override;
    bool isTappable() const override { return m_notes[m_current].errandId > 0; }

    // Answers how long the text wants to be seen.
    float addText();

    std::vector<Note> m_notes;
    size_t m_current = 0;
    // Children.
    engine::NineSlice* m_frame = nullptr;
    engine::Node* m_text = nullptr;
};
