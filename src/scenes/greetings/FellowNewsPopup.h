#pragma once

#include <functional>

namespace engine {
class Node;
}
struct FellowNews;

// The ranking, the friend's place in it, and a sentence about him.
engine::Node* createFellowNewsPopup(const FellowNews& news, const std::function<void()>& close);
