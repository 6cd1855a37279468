/*
 * Moves the progress of challenges between their entities and one stored record for each row and
 * difficulty. Migration builds these records from two older forms and belongs before loading,
 * which then finds them. Loading copies each record onto its entity, at the start and again when
 * the user data reports that it was loaded. After that one reactive system stores changes of
 * state, claim and score, and another writes the level's meta data into the record of the current
 * challenge.
 */
#include "features/modes/challenges/challenge_saves.h"

#include "components/app.h"
#include "engine/base/format.h"
#include "engine/base/preferences.h"
#include "features/modes/challenges/challenges_service.h"
#include "features/shared/levels/level_meta_data.h"
#include "framework/saving/stored_values.h"
#include "framework/saving/user_data.h"

namespace {

std::string recordKey(std::int32_t row, ChallengeDifficulty difficulty) {
    return getChallengeDataPath(row, difficulty);
}

// --- older forms ---

struct PlayerChallengeSaveOld final : Record {
    // Holds both difficulties of a row at once, for both older forms; of() then takes out the half
    // that belongs to one.
    std::int32_t rewardClaimed = 0, score = 0, state = 0;
    std::optional<std::string> metaData;
    std::int32_t hardMoveScore = 0, hardTimeScore = 0, hardState = 0;
    FIELDS(Record, rewardClaimed, score, state, metaData, hardMoveScore, hardTimeScore, hardState)

    PlayerChallengeSave of(ChallengeDifficulty difficulty) const {
        const bool isHard = difficulty == ChallengeDifficulty::Hard;
        PlayerChallengeSave save;
        // The claim and the meta data had no separate hard values, so both difficulties take over
        // the same ones. The scores are split: score 7, hardMoveScore 3 and hardTimeScore 20 give
        // 7 and 0 for Normal, and 3 and 20 for Hard.
        save.RewardClaimed = rewardClaimed == 1;
        save.ScoreMove = isHard ? hardMoveScore : score;
        save.ScoreTime = isHard ? hardTimeScore : 0;
        save.State = ChallengeState(isHard ? hardState : state);
        save.MetaData = metaData;
        return save;
    }
};

std::string oldKey(std::string_view pattern, std::int32_t row) {
    // The older keys carry the game's name, so the app needs an active game entity by now.
    return format(pattern, app().activeGameEntity()->game().GameName, row);
}

// Reads the form in which each value had a key of its own. Both difficulties are read whichever is
// wanted, and of() drops the rest.
PlayerChallengeSaveOld singleValuesOf(std::int32_t row) {
    const auto number = [row](std::string_view pattern) { return Preferences::getInt(oldKey(pattern, row)); };
    PlayerChallengeSaveOld old;
    old.rewardClaimed = number("{0}.Challenge.{1}.RewardClaimed");
    old.score = number("{0}.Challenge.{1}.Score");
    old.state = number("{0}.Challenge.{1}.State");
    old.metaData = Preferences::getText(oldKey("{0}.Level.Challenge.{1}.MetaData", row));
    old.hardMoveScore = number("{0}.Challenge.Hard.Move.{1}.Score");
    old.hardTimeScore = number("{0}.Challenge.Hard.Time.{1}.Score");
    old.hardState = number("{0}.HardChallenge.{1}.State");
    return old;
}

void splitCombinedRecord(std::int32_t row) {
    UserData& data = UserData::Instance();
    const std::string key = oldKey("{0}.C.{1}", row);
    if (!data.HasKey(key)) return;
    if (PlayerChallengeSaveOld old; data.GetObject(key, old)) {
        using enum ChallengeDifficulty;
        // A half is written only if its state says something: states 2 and 0 write Normal alone, 0
        // and 3 Hard alone, 2 and 3 both. With 0 and 0 Normal is still written, so the claim,
        // score and meta data are kept.
        if (old.state != 0 || old.hardState == 0) data.SetObject(recordKey(row, Normal), old.of(Normal));
        if (old.hardState != 0) data.SetObject(recordKey(row, Hard), old.of(Hard));
    }
    // With the key gone the split can't happen again, and a later start won't put old values over
    // newer progress.
    data.DeleteKey(key);
}

// --- loading and storing ---

struct ChallengeUserDataSystem final : ReactiveSystem<GameEntity>, IInitializeSystem, ITearDownSystem {
    ChallengeUserDataSystem()
        : ReactiveSystem(
              game(),
              {GameMatcher::ChallengeState().Added(), GameMatcher::ChallengeRewardClaimed().AddedOrRemoved(),
               GameMatcher::ChallengeScore().Added(), GameMatcher::HardChallengeScore().Added()}) {}

    void Initialize() override {
        load();
        // User data may be loaded again while the game runs, and the entities then have to take
        // over the new values.
        UserData::Instance().Loaded += {this, &ChallengeUserDataSystem::load};
    }
    // Without this the event would go on calling a system that has been torn down.
    void TearDown() override { UserData::Instance().Loaded -= {this, &ChallengeUserDataSystem::load}; }

    // Scores and states count only on entities that are challenges, since the record's key is made
    // from their level.
    bool Filter(GameEntity& entity) override { return entity.hasChallengeLevel(); }
    void Execute(Entities challenges) override {
        for (const GameEntity& challenge : challenges) ChallengesService::store(challenge);
    }

private:
    void load() {
        for (GameEntity& challenge : game().GetEntities(GameMatcher::ChallengeLevel())) {
            const ChallengeLevelComponent& level = challenge.challengeLevel();
            const PlayerChallengeSave save =
                ChallengesService::GetChallengeSave(level.Value, level.Difficulty);
            // Setting these values also wakes this system, which then stores what it has just
            // read.
            challenge.isChallengeRewardClaimed(save.RewardClaimed);
            // With a single limit this is the only score, so for a timed challenge ScoreMove holds
            // seconds.
            challenge.ReplaceChallengeScore(save.ScoreMove);
            challenge.ReplaceChallengeState(save.State);
            // Challenges that can have two scores get them as a pair as well. keepBestMovesAndTime
            // compares with this pair, so without it an earlier best would count as 0.
            if (level.Difficulty == ChallengeDifficulty::Hard ||
                challenge.challengeType().Value == ChallengeMode::MovesAndTime)
                challenge.ReplaceHardChallengeScore(save.ScoreMove, save.ScoreTime);
        }
    }
};

struct CurrentChallengeLevelMetaDataUserDataSystem final : UnfilteredReactiveSystem<GameEntity> {
    CurrentChallengeLevelMetaDataUserDataSystem()
        : UnfilteredReactiveSystem(game(), {GameMatcher::CurrentLevelMetaData().Added()}) {}

    void Trigger() override {
        const GameEntity* challenge = ChallengesService::current();
        // With no current challenge the meta data belongs to another kind of level and is left
        // alone.
        if (!challenge || !game().hasCurrentLevelMetaData()) return;
        const CurrentLevelMetaDataComponent& present = game().currentLevelMetaData();
        StoredMetaData figures;
        figures.Level = present.Level;
        figures.Type = present.Type;
        figures.Data = present.Data;
        const ChallengeLevelComponent& level = challenge->challengeLevel();
        // The record is read and written back whole with only its meta data changed, so the stored
        // scores, claim and state survive.
        PlayerChallengeSave save = ChallengesService::GetChallengeSave(level.Value, level.Difficulty);
        save.MetaData = write(figures).text();
        UserData::Instance().SetObject(recordKey(level.Value, level.Difficulty), save);
    }
};

}  // namespace

void ChallengeUserDataMigrationSystem::Initialize() {
    const std::int32_t normal = game().challengeCount().Value, hard = game().hardChallengeCount().Value;
    // Runs to the end of the longer list: with 30 normal and 20 hard challenges, rows 0 to 29 are
    // visited, and find() leaves out the hard ones from row 20 on.
    for (std::int32_t row = 0; row < std::max(normal, hard); ++row) {
        for (const ChallengeDifficulty difficulty : ChallengesService::Difficulties) {
            const std::string key = recordKey(row, difficulty);
            // Single values only fill gaps; a record that is already there is not replaced by
            // them.
            if (ChallengesService::find(row, difficulty) && !UserData::Instance().HasKey(key))
                UserData::Instance().SetObject(key, singleValuesOf(row).of(difficulty));
        }
        // Comes after the single values, so where a combined record exists its values win over
        // them.
        splitCombinedRecord(row);
    }
}

ChallengeSavesFeature::ChallengeSavesFeature() {
    Add<ChallengeUserDataSystem>();
    Add<CurrentChallengeLevelMetaDataUserDataSystem>();
    Add<StoredValue>(game(), GameMatcher::LastChallengeOfferLevels(), "Coilvane.Challenge.Offer.Last");
}
