#pragma once

class RewardPopupHelper;

// Puts what the last reply has opened into the queue, and forgets it: first a grade that is
// completed, then a list of the new errands; a tap on one tells more of it. Errands that the player
// can't see now are left out, and without any there is no list.
void addErrandNews(RewardPopupHelper& popups, int priority);
