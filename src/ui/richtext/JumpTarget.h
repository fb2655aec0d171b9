#pragma once

struct RichTextTag;

// Whether the player can go now where a tag leads. Only then it shows its banner.
bool isReachable(const RichTextTag& tag);
