#pragma once

#include <functional>
#include <string>

#include "engine/Node.h"
#include "text/FontCodes.h"

// Keeps a label's text up to date, as that of a countdown: it asks in every frame and writes what
// has changed. A child of the label, and gone with it.
class LiveText : public engine::Node {
public:
    using Ask = std::function<std::string()>;
    using Write = std::function<void(const std::string&)>;

    // For labels of any kind.
    template <class Label>
    static void keep(Label* label, Ask ask) {
        keep(label, std::move(ask), [label](const std::string& text) { label->setString(text); });
    }
    // For what else there is to write to; lives as long as its holder.
    static void keep(engine::Node* holder, Ask ask, Write write);
    // A line that slides where it is too wide, about its middle.
    static engine::Node* createSliding(int width, FontCodes::FONT_PATTERN pattern, Ask ask);

    void update(float dt) override;

private:
    Ask m_ask;
    Write m_write;
    std::string m_text;
};
