#pragma once

#include <functional>

class AttentionCommunicationLayer;

// What lies behind the stories and gifts before the home screen: the sea, dimmed.
void showBootBackground(AttentionCommunicationLayer* overlay, std::function<void()> then);
void removeBootBackground(AttentionCommunicationLayer* overlay);
