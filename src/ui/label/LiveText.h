#pragma once

#include <functional>
#include <string>

#include "engine/Node.h"

// Keeps a label's text up to date, as that of a countdown: it asks in every frame and writes what
// has changed. A child of the label, and gone with it.
class LiveText : public engine::Node {
public:
    using Ask = std::function<std::string()>;

    // For labels of any kind.
    template <class Label>
    static void keep(Label* label, Ask ask) {
        attach(label, std::move(ask), [label](const std::string& text) { label->setString(text); });
    }

    void update(float dt) override;

private:
    using Write = std::function<void(const std::string&)>;
    static void attach(engine::Node* label, Ask ask, Write write);

    Ask m_ask;
    Write m_write;
    std::string m_text;
};
