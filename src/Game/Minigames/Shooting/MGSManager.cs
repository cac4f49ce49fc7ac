using System.Collections;

namespace Zorv.MinigameShooting;

/// <summary>What a run is made of.</summary>
public sealed class MGSSetting
{
    public long EventContentId { get; init; }
    public long StageId { get; init; }
    public string DesignLevel { get; init; } = "";
    public string ArtLevel { get; init; } = "";
    public PlayerSetting PlayerSetting { get; init; } = new();
    public bool Orthographic { get; init; } = true;

    /// <summary>Milliseconds, as `SectionAddTime`.</summary>
    public long Time { get; init; }
    public long SectionAddTime { get; init; }
    public string SectionAddLogicEffect { get; init; } = "";
    public float CameraSizeRate { get; init; }
    public long BgmId { get; init; }
}

public sealed class PlayerSetting
{
    public long CharacterId { get; init; }
}

/// <summary>One run of the section shooter: its clock, its streets, and its one end.</summary>
public sealed partial class MGSManager : MonoSingleton<MGSManager>
{
    private bool isMoving;

    public MiniGameShootingSummary Summary { get; private set; } = new();

    public ProjectilePool ProjectilePool { get; private set; } = null!;

    public ResourcePreloader ResourcePreloader { get; private set; } = null!;

    public IRandomService Random { get; set; } = new PseudoRandom();

    public MGSSetting Setting { get; private set; } = new();

    /// <summary>The player's student; none before she has come and after she has fallen.</summary>
    public Character? Player { get; private set; }

    public JoyStick Stick { get; private set; } = null!;

    /// <summary>By their numbers. Sections add themselves.</summary>
    public Dictionary<int, Section> Sections { get; } = [];

    public int CurSectionIndex { get; private set; }

    public Section? CurSection => Sections.GetValueOrDefault(CurSectionIndex);

    public bool IsPause { get; private set; }

    /// <summary>Seconds, as `BattleTime`.</summary>
    public float LeftTime { get; private set; }

    public float BattleTime { get; private set; }

    /// <summary>The countdown runs.</summary>
    public bool GameStart { get; private set; }

    public bool IsEnded { get; private set; }

    public bool IsWin { get; private set; }

    public int InGameBackGroundLayer { get; private set; }

    public int UnitLayer { get; private set; }

    public int ObstacleLayer { get; private set; }

    /// <summary>Shows the choice of an upgrade, and calls back when it was made.</summary>
    public Action<Action>? GeasChoice { get; set; }

    /// <summary>Screens show a fighter's hit points and what he suffers.</summary>
    public event Action<Character>? CharacterCame;
    public event Action<int>? SectionLoaded;
    public event Action? Ended;

    protected override void OnCreate()
    {
        ProjectilePool = new(this);
        ResourcePreloader = new(this);
        Stick = new();
        InGameBackGroundLayer = 1 << Layer.InGameBackGround;
        UnitLayer = 1 << Layer.Unit;
        ObstacleLayer = 1 << Layer.Obstacle;
    }

    protected override void OnDestroy()
    {
        base.OnDestroy();
        // A run that was cut off while it rested.
        if (IsPause)
            Pause(false);
    }

    /// <summary>What stops a skill's shots.</summary>
    public int MaskOf(SkillData? skill) =>
        skill is { IgnoreObstacle: true } ? InGameBackGroundLayer : InGameBackGroundLayer | ObstacleLayer;

    public static MGSSetting CreateSetting(long contentId, long characterId, long stageId)
    {
        var stage = MiniGameShootingData.Load().GetStageExcel(stageId);
        return new MGSSetting
        {
            EventContentId = contentId,
            StageId = stageId,
            DesignLevel = stage.DesignLevel ?? "",
            ArtLevel = stage.ArtLevel ?? "",
            PlayerSetting = new() { CharacterId = characterId },
            Time = stage.StartBattleDuration,
            SectionAddTime = stage.DefaultBattleDuration,
            SectionAddLogicEffect = stage.DefaultLogicEffect ?? "",
            CameraSizeRate = stage.CameraSizeRate,
            BgmId = stage.BgmId,
        };
    }

    /// <summary>Everything as before the first street.</summary>
    public void Prepare(MGSSetting setting)
    {
        Setting = setting;
        Summary = new()
        {
            EventContentId = setting.EventContentId,
            StageId = setting.StageId,
            PlayerCharacterId = setting.PlayerSetting.CharacterId,
        };
        LeftTime = setting.Time / 1000f;
        BattleTime = 0;
        CurSectionIndex = 0;
        IsPause = false;
        IsEnded = false;
        IsWin = false;
        isMoving = false;
        Player = null;
        Sections.Clear();
        // Tiles and exits lie on a layer of their own.
        GameLoop.PhysicsEnabled = true;
        Layer.SetLayerCollisionState(Layer.Unit, Layer.HexaTile, false);
    }

    /// <summary>
    /// The ground with its streets, of which each draws a layout, and all effects. Without a ground, or a player, `CanStart` is false
    /// afterwards.
    /// </summary>
    public IEnumerator CoLoadGround()
    {
        var ground = new Answer<Template?>(done => ResourceService.LoadAsync(Setting.DesignLevel, done));
        yield return ground;
        if (ground.Value == null)
            yield break;
        ground.Value.Create(Transform);
        ProjectilePool.Initialize();
        Summary.SectionCount = Sections.Count;
        var drawn = new List<long>();
        foreach (var section in Sections.Values)
            drawn.Add(section.PickSectionGroup(drawn));
        yield return ResourcePreloader.Preload();
        yield return LoadSection(0);
    }

    public bool CanStart => Player != null && CurSection != null;

    /// <summary>The player sees the street.</summary>
    public void Begin()
    {
        GameStart = true;
        CurSection!.StartSection();
    }

    private IEnumerator LoadSection(int index)
    {
        if (!Sections.TryGetValue(index, out var section))
            yield break;
        if (index != CurSectionIndex)
            CurSection?.Release();
        section.LoadObstacle();
        yield return null;
        foreach (var surface in section.GetComponentsInChildren<NavSurface>())
            surface.Build();
        CurSectionIndex = index;
        yield return section.Load();
        SectionLoaded?.Invoke(index);
    }

    public void SetPlayer(Character player) => Player = player;

    /// <summary>A fighter tells of his arrival; screens listen.</summary>
    public void Show(Character character) => CharacterCame?.Invoke(character);

    /// <summary>One move at a time, however many exits are open.</summary>
    public void MoveToSection(int index)
    {
        if (isMoving || IsEnded || index <= CurSectionIndex)
            return;
        isMoving = true;
        LeftTime += Setting.SectionAddTime / 1000f;
        if (Player != null && Setting.SectionAddLogicEffect != "")
            ResourceService.LoadAsync<LogicEffect>(Setting.SectionAddLogicEffect, effect =>
            {
                if (effect != null && Player != null)
                    effect.Apply(Player);
            });
        StartRoutine(CoMove(index));
    }

    /// <summary>The countdown runs on. A run that ends meanwhile starts nothing.</summary>
    private IEnumerator CoMove(int index)
    {
        yield return CoFade(false);
        if (!IsEnded)
            yield return LoadSection(index);
        yield return CoFade(true);
        isMoving = false;
        if (!IsEnded)
            CurSection!.StartSection();
    }

    private static IEnumerator CoFade(bool isIn)
    {
        if (UIManager.IsAlive)
            yield return UIManager.Instance.CoFadeInOrOut(isIn, null);
    }

    protected override void Update()
    {
        if (!GameStart || IsPause || LeftTime <= 0)
            return;
        LeftTime = Math.Max(0, LeftTime - Time.Delta);
        BattleTime += Time.Delta;
        if (LeftTime <= 0)
            EndMiniGame(false);
    }

    public void Pause(bool pause)
    {
        Time.Scale = pause ? 0 : 1;
        IsPause = pause;
    }

    public void AddEntity(Entity entity) => Sections.GetValueOrDefault(entity.SectionIndex)?.AddEntity(entity);

    public void RemoveEntity(Entity entity)
    {
        if (entity is Character { IsPlayer: true })
        {
            Player = null;
            EndMiniGame(false);
            return;
        }
        if (entity is Character enemy)
            Summary.KillEnemy(enemy.Data.UniqueId);
        Sections.GetValueOrDefault(entity.SectionIndex)?.RemoveEntity(entity);
    }

    /// <summary>A street is cleared. Where nothing can be offered its exits open at once.</summary>
    public void OfferGeas(Action chosen)
    {
        if (IsEnded)
            return;
        if (GeasChoice == null || GetGeasOffer(1).Length == 0)
            chosen();
        else
            GeasChoice(chosen);
    }

    public MiniGameShootingGeasExcel[] GetGeasOffer(int count) => MGSLogicService.PickRandomGeas(count,
        Player == null ? [] : [.. Player.Geas.Values.Where(static geas => geas.IsMaxOverLap).Select(static geas => geas.UniqueId)]);

    /// <summary>Time, death, retreat and victory all come here, and only the first of them counts.</summary>
    public void EndMiniGame(bool isWin)
    {
        if (IsEnded)
            return;
        IsEnded = true;
        IsWin = isWin;
        GameStart = false;
        Stop(Player);
        foreach (var enemy in CurSection?.Enemies ?? [])
            Stop(enemy);
        Summary.LeftTimeSec = LeftTime;
        Summary.ProgressedTimeSec = BattleTime;
        Summary.ArriveSection = CurSectionIndex + 1;
        Summary.IsWin = isWin;
        Ended?.Invoke();
    }

    private static void Stop(Character? character)
    {
        if (character == null || character.StateMachine is not CharacterStateMachine machine || machine.CurState == CharacterState.Die)
            return;
        machine.ChangeState(CharacterState.Idle);
        machine.IsStopped = true;
    }

    /// <summary>Gives back what a run holds of the game around it.</summary>
    public void Clear()
    {
        GameStart = false;
        IsEnded = true;
        Pause(false);
        StopAllRoutines();
        GameLoop.PhysicsEnabled = false;
        Layer.SetLayerCollisionState(Layer.Unit, Layer.HexaTile, true);
        ProjectilePool.Clear();
        ResourcePreloader.Unload();
    }
}
