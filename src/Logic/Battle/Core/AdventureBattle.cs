namespace Zorv.Battles;

/// <summary>Every battle without a kind of its own: the player's team against the stage.</summary>
public sealed class AdventureBattle : Battle
{
    private CharacterGroup enemyGroup = null!;

    public AdventureBattle(BattleSetting setting) : base(setting) => StartRecording();

    public override CharacterGroup EnemyGroup => enemyGroup;

    protected override void InitGroups(BattleSetting battleSetting)
    {
        enemyGroup = InitPlayerAgainstStage(battleSetting);
        AnnounceGroups();
    }
}
