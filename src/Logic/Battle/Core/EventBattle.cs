/*
 * Sets the player's group against a stage and gives it the hex map, conquest and event buffs
 * before its passives are prepared.
 */
namespace Zorv.Battles;

/// <summary>Event stages and conquest: the buffs of the event and of the conquered map join those of the hex map.</summary>
public sealed class EventBattle : Battle
{
    private readonly List<long>? buffIds;
    private CharacterGroup enemyGroup = null!;

    public EventBattle(BattleSetting setting) : base(setting)
    {
        // Copied, so later changes to the setting's list do not reach this battle. Stays null when
        // the setting has no list.
        if (setting.EventSetting?.BuffIds is List<long> ids)
            buffIds = [.. ids];
        StartRecording();
    }

    public override CharacterGroup EnemyGroup => enemyGroup;

    protected override void InitGroups(BattleSetting battleSetting)
    {
        enemyGroup = InitPlayerAgainstStage(battleSetting);
        AnnounceGroups();
    }

    protected override void PrepareGroup()
    {
        PlayerGroup.InitHexaBuff(this);
        PlayerGroup.ApplyHexaBuff(this);
        PlayerGroup.InitConquestGroupBuff(this);
        PlayerGroup.ApplyGroupBuff(this);
        if (buffIds != null)
        {
            // Every id is registered first, then one call applies them together.
            foreach (var id in buffIds)
                PlayerGroup.InitEventBuff(id);
            PlayerGroup.ApplyEventBuff(this);
        }
        PreparePassives();
    }
}
