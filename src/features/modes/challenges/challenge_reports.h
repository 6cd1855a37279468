// What analytics learns of challenges. Those about a level speak of the one that is being played.
#pragma once

#include <string>

#include "features/shared/levels/challenge_records.h"

class GameEntity;

void TrackChallengeLevelStart();
void TrackChallengeLevelEnd(const std::string& result);
void TrackAllChallengeLevelsComplete();
void TrackChallengeLevelUnlock(const GameEntity& challenge);
void TrackChallengeLevelAvailable(ChallengeDifficulty difficulty);
void TrackChallengeOfferPopupEvent(bool isAccepted);
void TrackChallengeLifeSpend(ChallengeDifficulty difficulty);
void TrackChallengeLevelRestart(std::int32_t row);  // to the log alone

// The end in the form of a normal level's, under the challenge's number.
void TrackChallengeLevelComplete();
void TrackChallengeLevelFail();
void TrackChallengeLevelRetry();
