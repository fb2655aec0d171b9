#include "ui/label/LiveText.h"

void LiveText::attach(engine::Node* label, Ask ask, Write write) {
    LiveText* const keeper = engine::make<LiveText>();
    keeper->m_ask = std::move(ask);
    keeper->m_write = std::move(write);
    label->addChild(keeper);
    keeper->scheduleUpdate();
    keeper->update(0);
}

void LiveText::update(float) {
    if (std::string text = m_ask(); text != m_text) {
        m_text = std::move(text);
        m_write(m_text);
    }
}
