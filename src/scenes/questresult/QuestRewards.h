#pragma once

class RewardPopupHelper;
namespace QuestResult {
struct FinishReply;
}

// Queues all that a quest has brought besides its drops, each with a popup.
void addQuestRewards(RewardPopupHelper& popups, const QuestResult::FinishReply& result);
