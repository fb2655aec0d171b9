#pragma once

#include <string>

#include "engine/Layer.h"

// What an alliance tells its members runs along the lower edge of its screen. While a finger rests
// there, all of it is seen.
class AllianceMessageBar : public engine::Layer {
public:
    static AllianceMessageBar* create(const std::string& message, int64_t writtenAt);
    bool init(const std::string& message, int64_t writtenAt);
    using Layer::init;

    bool ccTouchBegan(engine::Touch* touch) override;
    void ccTouchEnded(engine::Touch*) override { close(); }
    void ccTouchCancelled(engine::Touch*) override { close(); }

private:
    void open();
    void close();

    std::string m_message;
    int64_t m_writtenAt = 0;
    engine::Node* m_window = nullptr;  // a child
};
