#pragma once

class Greetings;

// What the server recommends to the player, one after the other.
bool hasRecommendedGoods();
void recommendGoods(Greetings& queue);
