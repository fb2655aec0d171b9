/*
 * Both ways of keeping a text end in a child node whose update() compares the answer with the last
 * one and calls the writer on a difference. The sliding line is one such holder with its own
 * writer.
 */
#include "ui/label/LiveText.h"

#include "ui/scroll/RZSlideText.h"

void LiveText::keep(engine::Node* holder, Ask ask, Write write) {
    LiveText* const keeper = engine::make<LiveText>();
    keeper->m_ask = std::move(ask);
    keeper->m_write = std::move(write);
    holder->addChild(keeper);
    keeper->scheduleUpdate();
    // Fills in the text at once instead of in the next frame.
    keeper->update(0);
}

engine::Node* LiveText::createSliding(int width, FontCodes::FONT_PATTERN pattern, Ask ask) {
    constexpr int kHeight = 14;
    engine::Node* const holder = engine::Node::create();
    RZSlideText* const line =
        RZSlideText::create("", {.width = width, .height = kHeight, .pattern = pattern});
    line->setAnchorPoint({0.5f, 0.5f});
    holder->addChild(line);
    keep(holder, std::move(ask), [line](const std::string& text) {
        line->setText(text);
        line->startInnerScheduler();
    });
    return holder;
}

void LiveText::update(float) {
    // m_text starts empty, so an empty first answer isn't written.
    if (std::string text = m_ask(); text != m_text) {
        m_text = std::move(text);
        m_write(m_text);
    }
}
