/*
 * Builds the battlefield and serves the requests that stage scripts and skills make of it.
 * InitGrounds must run first: it creates Ground, which the formation, spawning, section and
 * obstacle methods then read, and it counts the enemies that stand on the ground from the start.
 * Teams are then placed on the locations that FillLocations gave the stage's formations.
 * StartSection moves stage and groups on together. A topography override replaces the value from
 * Setting until its holder expires.
 */
namespace Zorv.Battles;

// The ground, its stage, and what the stage's script and skills ask of the battle.
public abstract partial class Battle
{
    /// <summary>
    /// Holder of the override in force, or null while the topography from Setting holds.
    /// StageTopography_OnExpired compares senders with it to tell the current override from a
    /// replaced one.
    /// </summary>
    private ExpirableObjectHolder<OverrideStageTopographyEffect>? stageTopographyExpirableObjectHolder;

    private void InitGrounds(BattleSetting battleSetting)
    {
        Ground = GroundFactory.CreateGround(Provider, battleSetting.GroundGridFileName!, battleSetting.GroundStageName);
        GroundEntitySpawner = new GroundEntitySpawner(this);
        // The stage is initialized before its sections are walked, and formations come last
        // because FillLocations needs Ground.Grid.
        Ground.Stage.Initialize(this);
        foreach (var section in Ground.Stage.Sections)
        {
            foreach (var obstacle in section.Obstacles)
            {
                obstacle.InitializeGround(this, true);
                groundObstacles.Add(obstacle);
            }
            section.SetDummiesAside();
            // Wave ids are gathered per section, so a wave excludes only points of its own
            // section. With five points, one a SkillUsePoint and one named by a wave, both
            // counters rise by three, provided the templates of the others pass.
            var waves = WaveSpawnIds(section);
            foreach (var point in section.AllEnemySpawnPoints)
                if (IsPlacedEnemy(point, waves))
                {
                    TotalEnemyCount++;
                    RemainEnemyCount++;
                }
        }
        InitFormations(battleSetting);
    }

    /// <summary>
    /// Collects into one set the command ids that the waves in this section's events will spawn;
    /// ids shared by several waves merge. A section without waves gives an empty set, which
    /// excludes nothing.
    /// </summary>
    private static HashSet<string> WaveSpawnIds(GroundSection section)
    {
        var ids = new HashSet<string>();
        foreach (var groundEvent in section.EventList)
            foreach (var command in groundEvent.Commands)
                if (command is GroundCommandWaves wave)
                    ids.UnionWith(wave.AllSpawnPointCommandIds());
        return ids;
    }

    /// <summary>
    /// Decides whether a point counts as an enemy present from the start. Skill points, empty
    /// templates, support characters, NPCs and points that a wave spawns later do not count.
    /// </summary>
    private static bool IsPlacedEnemy(SpawnPointBase point, HashSet<string> waves)
    {
        if (point is SkillUsePoint)
            return false;
        // The var pattern also matches a null template, so the empty check below turns it away
        // before the character table is asked. A point of another type skips the template check
        // and is judged by its command ids alone.
        if (point is SpawnPoint { SpawnData.SpawnTemplateId: var template })
        {
            if (string.IsNullOrEmpty(template))
                return false;
            var row = DataManager.Need<CharacterData>().GetCharacterData(template);
            if (row.SquadType == SquadType.Support || row.IsNPC)
                return false;
        }
        foreach (var id in point.CommandIdList)
            if (waves.Contains(id))
                return false;
        return true;
    }

    /// <summary>
    /// By default only the left team's formation is laid out; a battle that places another team
    /// overrides this.
    /// </summary>
    protected virtual void InitFormations(BattleSetting battleSetting) =>
        FillLocations(Ground?.Stage?.Formations, battleSetting.LeftTeam);

    protected void FillLocations(List<GroundFormation>? formations, TeamSetting? team)
    {
        // Without formations the team is not looked at, so it may be null only in that case.
        if (formations is null)
            return;
        var row = DataManager.Need<FormationData>().GetLocationExcel(team!.FormationLocationKey);
        foreach (var formation in formations)
            formation.Initialize(Ground.Grid, row);
    }

    /// <summary>
    /// Replaces the whole mapping. Each tag is its own ally and the other's enemy; the enemy
    /// relation is entered in both directions because each call names one side's view.
    /// </summary>
    protected void MapFriendOrFoe(GroupTag playerTag, GroupTag enemyTag)
    {
        TargetSideMapping = new CharacterGroupTargetSideMapping();
        TargetSideMapping.AddAllyGroup(playerTag, playerTag);
        TargetSideMapping.AddAllyGroup(enemyTag, enemyTag);
        TargetSideMapping.AddEnemyGroup(playerTag, enemyTag);
        TargetSideMapping.AddEnemyGroup(enemyTag, playerTag);
        TargetSideMapping.SetGroupForPlayerSideInObstacle(playerTag);
    }

    /// <summary>
    /// Places only the player's team here; a call with true does nothing unless a derived battle
    /// overrides it.
    /// </summary>
    public virtual void SpawnPlayerCharacters(bool isEnemy)
    {
        if (!isEnemy)
            SpawnPlayerCharacters(PlayerGroup, StartLocations(Ground.Stage.Formations));
    }

    protected List<GroundFormation.Location> StartLocations(List<GroundFormation>? formations)
    {
        if (formations is not { Count: > 0 })
            throw new ArgumentException($"The stage '{Setting.GroundStageName}' has no formation to place a team on.");
        return Ground.Stage.StartFormation(formations).Locations
            ?? throw new ArgumentException($"The first formation of the stage '{Setting.GroundStageName}' has no places.", "points");
    }

    public void SpawnPlayerCharacters(PlayerGroup group, List<GroundFormation.Location> points)
    {
        for (var i = 0; i < group.ActiveCharacters.Count; i++)
        {
            var character = group.ActiveCharacters[i];
            var location = points.Find(point => point.Line == character.Line && point.LineIndex == character.LineIndex)
                ?? throw new ArgumentException(
                    $"{character} stands on place {character.LineIndex} of line {character.Line}, which the start formation does not have.",
                    nameof(points));
            character.SetNearestGroundNode(location.Node);
            character.SetPosition(location.Position);
            // Node, position and beacon are set before the spawn is announced, so listeners meet a
            // character that already stands in its place.
            group.AttachBeacon(this, character);
            OnBattleEntitySpawned(new BattleEntitySpawnedEventArgs(group, character));
        }
        for (var i = 0; i < group.Supporters.Count; i++)
        {
            // Supporters take no location from the formation; they are only listened to and
            // announced.
            group.Supporters[i].InteractWithTSS += BattleEntity_InteractWithTSS;
            OnBattleEntitySpawned(new BattleEntitySpawnedEventArgs(group.Supporters[i]));
        }
    }

    /// <summary>
    /// The stage switches first, so both groups and then the event's listeners react when it has
    /// already started the new section.
    /// </summary>
    public void StartSection(int sectionId, bool setConditionCommandOnly)
    {
        Ground.Stage.SectionStart(sectionId);
        PlayerGroup.ProcessSectionChanged(sectionId, setConditionCommandOnly);
        EnemyGroup.ProcessSectionChanged(sectionId, setConditionCommandOnly);
        OnBattleSectionChanged(new BattleSectionChangedEventArgs(sectionId, setConditionCommandOnly));
    }

    public void DestroyObstacles(string commandID)
    {
        if (Ground.Stage.CurMapSection is not GroundSection section)
            return;
        // FindAll returns a separate list, so the section's own list may change while obstacles
        // are destroyed. An obstacle with no command list compares null with true and is left out.
        foreach (var obstacle in section.Obstacles.FindAll(obstacle => obstacle.CommandIdList?.Contains(commandID) == true))
            obstacle.DestroyObstacle();
    }

    /// <summary>The newest override holds; the one it replaces ends without effect.</summary>
    public void OverrideStageTopography(OverrideStageTopographyEffect effect)
    {
        StageTopography = effect.StageTopography;
        var holder = new ExpirableObjectHolder<OverrideStageTopographyEffect>(effect, effect.EndCondition, effect.EndConditionArgumentFirst,
            effect.EndConditionArgumentSecond, EndCondition.None, null!, null!, effect.Invoker!);
        holder.OnExpired += StageTopography_OnExpired;
        var previous = stageTopographyExpirableObjectHolder;
        // The field must point to the new holder before the old one expires. Otherwise the old
        // holder's expiry would pass for the current one and set the topography back to Setting's
        // value.
        stageTopographyExpirableObjectHolder = holder;
        previous?.Expire(false);
        // The new topography may have ended before anybody listened.
        if (holder.IsExpired)
            StageTopography_OnExpired(holder, EventArgs.Empty);
        StageTopographyChanged?.Invoke(this, EventArgs.Empty);
    }

    private void StageTopography_OnExpired(object? sender, EventArgs e)
    {
        // A sender that is no longer the current holder is ignored, which keeps a replaced
        // override from undoing its successor.
        if (stageTopographyExpirableObjectHolder is not ExpirableObjectHolder<OverrideStageTopographyEffect> holder
            || !ReferenceEquals(sender, holder))
            return;
        holder.OnExpired -= StageTopography_OnExpired;
        StageTopography = Setting.StageTopography;
        stageTopographyExpirableObjectHolder = null;
    }

    /// <summary>
    /// Stores the draw under the condition's id before announcing it; a second draw for the same id
    /// overwrites the first.
    /// </summary>
    public void CreateRandomNumber(string entityConditionId, int range)
    {
        var number = PseudoRandom.Next(0, range);
        RandomNumbers[entityConditionId] = number;
        OnRandomNumberCreated(new RandomNumberArgs(entityConditionId, number));
    }

    public void Debug_ReloadAll(GroupTag tag)
    {
        // An unknown group is passed over without an error.
        if (FindGroup(tag) is not CharacterGroup group)
            return;
        for (var i = 0; i < group.AliveCharacters.Count; i++)
            group.AliveCharacters[i].ReloadAmmo();
    }

    public void Debug_NoCoolTime(GroupTag tag) => FindGroup(tag);
}
