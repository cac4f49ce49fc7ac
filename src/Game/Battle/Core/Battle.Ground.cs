/*
 * Builds the ground and its stage from the settings, counts the enemies placed on it, puts the
 * player's characters at their starting places and carries out requests about sections, obstacles,
 * terrain and random numbers. The constructor runs InitGrounds before InitGroups, so the stage and
 * its formations exist before the groups do. SpawnPlayerCharacters comes later, as it needs both
 * the groups and the formations' places. At most one terrain override is in force, held in
 * topographyHolder, and StageTopography gives the result.
 */
namespace Zorv.Battles;

/// The ground, its stage, and what the stage's script asks of the battle.
public abstract partial class Battle
{
    /// <summary>
    /// Holds the override now in force, or null while the terrain from Setting applies.
    /// OnTopographyExpired compares senders with it to tell the current holder from a replaced one.
    /// </summary>
    private ExpirableObjectHolder<OverrideStageTopographyEffect>? topographyHolder;

    public Ground Ground { get; private set; } = null!;
    public GroundEntitySpawner GroundEntitySpawner { get; private set; } = null!;
    public StageTopography StageTopography { get; private set; }
    /// Numbers drawn for stage conditions, by condition id.
    public Dictionary<string, int> RandomNumbers { get; } = [];
    /// <summary>
    /// Gives 0 as long as no ground has been created.
    /// </summary>
    public int GroundGridNodeLength => Ground?.GridNodeLength ?? 0;

    private void InitGrounds(BattleSetting setting)
    {
        Ground = GroundFactory.CreateGround(Provider, setting.GroundGridFileName!, setting.GroundStageName);
        GroundEntitySpawner = new GroundEntitySpawner(this);
        Ground.Stage.Initialize(this);
        foreach (var section in Ground.Stage.Sections)
        {
            foreach (var obstacle in section.Obstacles)
            {
                obstacle.InitializeGround(this, true);
                groundObstacles.Add(obstacle);
            }
            // Collects the command ids through which the section's wave commands spawn enemies. A
            // point bearing one of them is left out below: of 5 enemy points, 2 with such an id, 3
            // go into both counts. A point with no command ids counts as placed.
            var waves = section.EventList.SelectMany(stageEvent => stageEvent.Commands).OfType<IWaveCommand>().SelectMany(wave => wave.AllSpawnPointCommandIds()).ToHashSet();
            var placed = section.AllEnemySpawnPoints.Count(point => IsPlacedEnemy(point) && !point.CommandIdList.Exists(waves.Contains));
            TotalEnemyCount += placed;
            RemainEnemyCount += placed;
        }
        InitFormations(setting);
    }

    /// Waves bring their own; supporters and allies aren't enemies.
    private static bool IsPlacedEnemy(SpawnPointBase point) => point switch
    {
        SkillUsePoint => false,
        SpawnPoint { SpawnData.SpawnTemplateId: null or "" } => false,
        SpawnPoint spawn => DataManager.Get<CharacterData>()!.GetCharacterData(spawn.SpawnData.SpawnTemplateId) is var row && row.SquadType != SquadType.Support && !row.IsNPC,
        _ => true,
    };

    /// <summary>
    /// Runs inside the base constructor, before the body of a derived constructor and before
    /// InitGroups, so an override can rely on Ground and the setting but not on the groups or on
    /// fields set in its own constructor.
    /// </summary>
    protected virtual void InitFormations(BattleSetting setting) => PlaceFormations(Ground.Stage.Formations, setting.LeftTeam);

    protected void PlaceFormations(List<GroundFormation>? formations, TeamSetting? team)
    {
        if (formations == null || team is null)
            return;
        var row = DataManager.Get<FormationData>()!.GetLocationExcel(team.FormationLocationKey);
        foreach (var formation in formations)
            formation.Initialize(Ground.Grid, row);
    }

    public virtual void SpawnPlayerCharacters(bool isEnemy)
    {
        if (!isEnemy)
            SpawnPlayerCharacters(PlayerGroup, StartLocations(Ground.Stage.Formations));
    }

    /// <summary>
    /// Throws ArgumentException when the list is null or empty, since characters without a starting
    /// place couldn't be spawned.
    /// </summary>
    protected static List<GroundFormation.Location> StartLocations(List<GroundFormation>? formations)
    {
        if (formations is not { Count: > 0 })
            throw new ArgumentException("The stage has no formation to start from.");
        return GroundStage.StartFormation(formations).Locations;
    }

    protected void SpawnPlayerCharacters(PlayerGroup group, List<GroundFormation.Location> points)
    {
        for (var i = 0; i < group.ActiveCharacters.Count; i++)
        {
            var character = group.ActiveCharacters[i];
            // The place must match in both line and index; a missing one stops the spawn with an
            // exception that names the character. Node and position are set before the spawn is
            // announced, so subscribers see the character where it stands.
            var location = points.Find(point => point.Line == character.Line && point.LineIndex == character.LineIndex)
                ?? throw new DataException($"The formation has no place {character.Line} {character.LineIndex} for character {character.CharacterId}.");
            character.SetNearestGroundNode(location.Node);
            character.SetPosition(location.Position);
            group.AttachBeacon(this, character);
            OnBattleEntitySpawned(new BattleEntitySpawnedEventArgs(group, character));
        }
        foreach (var supporter in group.Supporters)
        {
            supporter.InteractWithTSS += OnCharacterInteractWithTSS;
            OnBattleEntitySpawned(new BattleEntitySpawnedEventArgs(supporter));
        }
    }

    /// <summary>
    /// The stage enters the section first, then the player's group, then the enemy's; subscribers
    /// hear of it once all three have changed.
    /// </summary>
    public void StartSection(int sectionId, bool setConditionCommandOnly)
    {
        Ground.Stage.SectionStart(sectionId);
        PlayerGroup.ProcessSectionChanged(sectionId, setConditionCommandOnly);
        EnemyGroup.ProcessSectionChanged(sectionId, setConditionCommandOnly);
        BattleSectionChanged?.Invoke(this, new BattleSectionChangedEventArgs(sectionId, setConditionCommandOnly));
    }

    public void DestroyObstacles(string commandID)
    {
        // FindAll returns a list of its own, so an obstacle may leave the section's list while it
        // is being destroyed. Without a current section nothing happens.
        foreach (var obstacle in Ground.Stage.CurMapSection?.Obstacles.FindAll(obstacle => obstacle.CommandIdList.Contains(commandID)) ?? [])
            obstacle.DestroyObstacle();
    }

    /// The latest override counts; when it ends, the stage's own terrain returns.
    public void OverrideStageTopography(OverrideStageTopographyEffect effect)
    {
        StageTopography = effect.StageTopography;
        var replaced = topographyHolder;
        var holder = new ExpirableObjectHolder<OverrideStageTopographyEffect>(this, effect, effect.EndCondition, effect.EndConditionArgumentFirst,
            effect.EndConditionArgumentSecond, EndCondition.None, "", "", effect.Invoker);
        // The new holder must be stored before the old one expires: the old one's OnExpired then
        // no longer matches topographyHolder and is ignored. In the other order it would put the
        // stage's terrain back over the new override.
        topographyHolder = holder;
        holder.OnExpired += OnTopographyExpired;
        replaced?.Expire(false);
        // One that was over before anyone could listen has already had its say.
        if (holder.IsExpired)
            OnTopographyExpired(holder, EventArgs.Empty);
        StageTopographyChanged?.Invoke(this, EventArgs.Empty);
    }

    private void OnTopographyExpired(object? sender, EventArgs args)
    {
        // Lets only the holder in force restore the terrain; a late expiry of a replaced one stops
        // here.
        if (!ReferenceEquals(sender, topographyHolder) || topographyHolder == null)
            return;
        topographyHolder.OnExpired -= OnTopographyExpired;
        topographyHolder = null;
        StageTopography = Setting.StageTopography;
    }

    public void CreateRandomNumber(string entityConditionId, int range)
    {
        // Takes a number from the battle's shared generator, so one call more or fewer shifts the
        // draws that follow. A second draw for the same id replaces the first.
        var number = PseudoRandom.Next(0, range);
        RandomNumbers[entityConditionId] = number;
        RandomNumberCreated?.Invoke(this, new RandomNumberArgs(entityConditionId, number));
    }

    public void Debug_ReloadAll(GroupTag tag)
    {
        foreach (var character in FindGroup(tag)?.AliveCharacters ?? [])
            character.ReloadAmmo();
    }
}
