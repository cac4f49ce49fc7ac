namespace Zorv.Battles;

/// <summary>Two players' teams, both run by the automatic logic.</summary>
public sealed class ArenaBattle : Battle
{
    private PlayerGroup enemyGroup = null!;

    public ArenaBattle(BattleSetting setting) : base(setting) => StartRecording();

    public override CharacterGroup EnemyGroup => enemyGroup;

    protected override void InitGroups(BattleSetting battleSetting)
    {
        playerGroup = CreateAutomaticGroup(battleSetting.LeftTeam!);
        enemyGroup = CreateAutomaticGroup(battleSetting.RightTeam!);
        AnnounceGroups();
    }

    private PlayerGroup CreateAutomaticGroup(TeamSetting team)
    {
        var group = TeamFactory.CreatePlayerGroup(this, team);
        var cards = (PlayerSkillCardManager)group.GetSkillCardManager(0, TacticEntityType.Student)!;
        cards.SetAutoUse(true);
        cards.IsAutoUseSummonTSS = true;
        return group;
    }

    protected override void InitFormations(BattleSetting battleSetting)
    {
        base.InitFormations(battleSetting);
        if (Ground.Stage.EnemyFormations is not { Count: > 0 })
            throw new DataException($"The stage '{battleSetting.GroundStageName}' has no EnemyFormations, so the defending team has no place to stand.");
        FillLocations(Ground.Stage.EnemyFormations, battleSetting.RightTeam);
    }

    protected override void PrepareGroup() => PreparePassives();

    public override void SpawnPlayerCharacters(bool isEnemy) => SpawnPlayerCharacters(
        isEnemy ? enemyGroup : PlayerGroup,
        StartLocations(isEnemy ? Ground.Stage.EnemyFormations : Ground.Stage.Formations));

    /// <summary>Counts every frame, those with the timer stopped too, and asks for the time before the survivors.</summary>
    protected override void ProcessGameEnd()
    {
        if (CurrentFrame >= MaxDurationFrame)
            EndBattle(BattleEndType.TimeOut);
        else if (!PlayerHasSurvivor)
            EndBattle(BattleEndType.AllNearlyDead);
        else if (!enemyGroup.HasSurvivor)
            EndBattle(BattleEndType.Clear);
    }

    /// <summary>When time runs out the healthier side wins; a draw is the defender's.</summary>
    protected override GroupTag DecideWinner(BattleEndType endType)
    {
        var playerWins = endType == BattleEndType.Clear
            || endType == BattleEndType.TimeOut && GetCharacterGroupHPRate(PlayerGroup) > GetCharacterGroupHPRate(enemyGroup);
        return playerWins ? PlayerGroup.GroupTag : enemyGroup.GroupTag;
    }

    /// <summary>Over the side's students, the dead included; a side without students has nothing left.</summary>
    public BasisPoint GetCharacterGroupHPRate(CharacterGroup characterGroup)
    {
        long left = 0, most = 0;
        foreach (var character in characterGroup.ActiveCharacters)
        {
            if (character.TacticEntityType != TacticEntityType.Student)
                continue;
            left += character.HitPoint;
            most += character.MaxHitPoint;
        }
        return most == 0 ? BasisPoint.Zero : BasisPoint.FromLong(left) / BasisPoint.FromLong(most);
    }

    /// <summary>Ends the fight with a result made elsewhere.</summary>
    public void SkipBattle(BattleSummary battleSummary)
    {
        if (HasEnded)
            return;
        Finish();
        BattleSummary = battleSummary;
    }
}
