/*
 * Watches a battle for events and states of its characters, and for drawn random numbers, and
 * calls OnAchieve when what the data describes has come about. Listen puts the handlers on the
 * battle, its effect processor or single characters, and Unlisten takes them off. The handlers
 * drop what doesn't concern the condition before they test anything. Some conditions also test
 * once in Start, because what they wait for may already be so. The gauge and death conditions do
 * their tests in routines, which have to be stopped like the handlers when a condition starts
 * again.
 */
using System.Collections;
using System.ComponentModel;

namespace Zorv.Battles;

// Conditions on the characters of the fight.

/// <summary>Counts the living that carry the id. While one of their spawn points has yet to spawn, it keeps still.</summary>
public sealed class GroundConditionAliveCharacterCountCheck : GroundConditionCounting
{
    /// <summary>
    /// An exact number, not an upper bound. With 2, the death that takes four to three does nothing
    /// and the one that takes three to two achieves; 0 waits until none is left.
    /// </summary>
    public int AliveCharacterCount;
    public int TriggerMaxCount;

    protected override int MaxCount => TriggerMaxCount;

    public override void Start()
    {
        ResetCount();
        base.Start();
        // A count that already matches would raise no event, so it is tested once here.
        Check();
    }

    protected override void Listen()
    {
        Battle.CharacterDied += Battle_CharacterDied;
        Battle.BattleEntitySpawned += Battle_BattleEntitySpawned;
    }

    protected override void Unlisten()
    {
        Battle.CharacterDied -= Battle_CharacterDied;
        Battle.BattleEntitySpawned -= Battle_BattleEntitySpawned;
    }

    private void Battle_CharacterDied(object? sender, KillEventArgs e) => OnChanged(e.TargetId);

    private void Battle_BattleEntitySpawned(object? sender, BattleEntitySpawnedEventArgs e) => OnChanged(e.EntityId);

    private void OnChanged(EntityId id)
    {
        if (IsInSection && !IsUsedUp && Battle.FindCharacter(id) is Character character && CarriesId(character))
            Check();
    }

    private void Check()
    {
        // Before the last point has spawned the count may match too early: with 0 wanted, it would
        // achieve before anybody had appeared.
        if (HasUnspawnedPoint())
            return;
        var count = 0;
        foreach (var character in Battle.AllAliveCharacters)
            if (CarriesId(character) && character.Alive)
                count++;
        if (count == AliveCharacterCount)
            OnAchieve();
    }
}

/// <summary>The same by kind of character, once enough of them have appeared.</summary>
public sealed class GroundConditionAliveCharacterCountCheckBySpawnTemplateId : GroundConditionCounting
{
    public List<string>? SpawnTemplateIds;
    public int AliveCharacterCount;
    public int TriggerMaxCount;
    /// <summary>
    /// Measured against spawns since Start, not against the living. With 3 here and 0 wanted alive,
    /// the first two spawns test nothing, and from the third on the condition waits for the last of
    /// the kind to die.
    /// </summary>
    public int StartCharacterCountBeforeCheck;

    private int spawnedCharacterCount;
    private List<uint>? spawnTemplateIdHashes;

    protected override int MaxCount => TriggerMaxCount;

    public override void Start()
    {
        // Filled before base.Start and Check, as IsOfKind relies on it not being null. It is kept
        // over later starts, so ids changed after the first one aren't seen.
        spawnTemplateIdHashes ??= (SpawnTemplateIds ?? []).ConvertAll(XXHashService.CalculateHash);
        ResetCount();
        spawnedCharacterCount = 0;
        base.Start();
        Check();
    }

    protected override void Listen()
    {
        Battle.CharacterDied += Battle_CharacterDied;
        Battle.BattleEntitySpawned += Battle_BattleEntitySpawned;
    }

    protected override void Unlisten()
    {
        Battle.CharacterDied -= Battle_CharacterDied;
        Battle.BattleEntitySpawned -= Battle_BattleEntitySpawned;
    }

    private void Battle_CharacterDied(object? sender, KillEventArgs e)
    {
        if (Concerns(e.TargetId))
            Check();
    }

    private void Battle_BattleEntitySpawned(object? sender, BattleEntitySpawnedEventArgs e)
    {
        if (!Concerns(e.EntityId))
            return;
        // Deaths don't lower this, and Concerns keeps out spawns that come while the section is
        // not the current one.
        spawnedCharacterCount++;
        Check();
    }

    private bool Concerns(EntityId id) =>
        IsInSection && !IsUsedUp && Battle.FindCharacter(id) is Character character && IsOfKind(character);

    private bool IsOfKind(Character character) =>
        DataManager.Need<CharacterData>().TryGetCharacterData(character.CharacterId, out var row)
        && spawnTemplateIdHashes!.Contains(row.SpawnTemplateId);

    private void Check()
    {
        if (spawnedCharacterCount < StartCharacterCountBeforeCheck)
            return;
        var count = 0;
        foreach (var character in Battle.AllAliveCharacters)
            if (IsOfKind(character))
                count++;
        if (count == AliveCharacterCount)
            OnAchieve();
    }
}

/// <summary>
/// Each damage event that leaves a carrier's hit point rate inside the band achieves, not just the
/// one that enters it, so several hits in a row can use up TriggerMaxCount.
/// </summary>
public sealed class GroundConditionCharacterHPChanged : GroundConditionCounting
{
    // Raw basis points: above the one, up to the other.
    public long TriggerRateUnder;
    /// <summary>
    /// The exclusive lower bound, while TriggerRateUnder is the inclusive upper one. With 2000 and
    /// 5000, exactly 50% achieves and exactly 20% doesn't.
    /// </summary>
    public long TriggerRateOver;
    public int TriggerMaxCount;

    private BasisPoint triggerRateUnderBasisPoint;
    private BasisPoint triggerRateOverBasisPoint;

    protected override int MaxCount => TriggerMaxCount;

    public override void Start()
    {
        ResetCount();
        triggerRateUnderBasisPoint = new BasisPoint(TriggerRateUnder);
        triggerRateOverBasisPoint = new BasisPoint(TriggerRateOver);
        base.Start();
    }

    protected override void Listen() => Battle.LogicEffectProcessor.DamageProcessed += LogicEffectProcessor_DamageProcessed;

    protected override void Unlisten() => Battle.LogicEffectProcessor.DamageProcessed -= LogicEffectProcessor_DamageProcessed;

    /// <summary>The condition is not asked whether its section still is the current one.</summary>
    private void LogicEffectProcessor_DamageProcessed(object? sender, DamageResultEventArgs e)
    {
        if (IsUsedUp || Battle.FindCharacter(e.TargetId) is not Character character || !CarriesId(character))
            return;
        var rate = character.HitPointRate;
        if (rate > triggerRateOverBasisPoint && rate <= triggerRateUnderBasisPoint)
            OnAchieve();
    }
}

public sealed class GroundConditionCharacterPhaseChanged : GroundConditionCounting
{
    public int Phase;

    /// <summary>
    /// The attribute only describes the default and sets nothing; the initializer does, so both
    /// must name the same number.
    /// </summary>
    [DefaultValue(1)]
    public int MaxTriggerCount = 1;

    protected override int MaxCount => MaxTriggerCount;

    protected override void Listen() => Battle.CharacterPhaseChanged += Battle_CharacterPhaseChanged;

    protected override void Unlisten() => Battle.CharacterPhaseChanged -= Battle_CharacterPhaseChanged;

    private void Battle_CharacterPhaseChanged(object? sender, CharacterPhaseChangedEventArgs e)
    {
        // Outside its section the condition ignores the event but goes on listening; here only
        // being spent takes the handler off.
        if (!IsInSection)
            return;
        if (IsSpent)
        {
            Unlisten();
            return;
        }
        if (e.PhaseID == Phase && Battle.FindCharacter(e.EntityId) is Character character && CarriesId(character))
            OnAchieve();
    }
}

public sealed class GroundConditionCheckRandomNumber : GroundConditionCounting
{
    public int NumberToCheck;
    public int MaxTriggerCount;

    protected override int MaxCount => MaxTriggerCount;

    /// <summary>A number drawn before counts too.</summary>
    public override void Start()
    {
        base.Start();
        // The event of an earlier draw is gone, so the battle's record of numbers is asked. A
        // dictionary throws on a null key, hence the fallback for a missing ConditionID.
        if (Battle.RandomNumbers is Dictionary<string, int> numbers && numbers.TryGetValue(ConditionID ?? "", out var number))
            Check(number);
    }

    protected override void Listen() => Battle.RandomNumberCreated += Battle_RandomNumberCreated;

    protected override void Unlisten() => Battle.RandomNumberCreated -= Battle_RandomNumberCreated;

    private void Battle_RandomNumberCreated(object? sender, RandomNumberArgs e)
    {
        if (e.EntityConditionId == ConditionID)
            Check(e.RandomNumber);
    }

    private void Check(int number)
    {
        // Unlike the phase condition, this one stops listening as soon as a number reaches it
        // outside its section.
        if (IsSpent || !IsInSection)
            Unlisten();
        else if (number == NumberToCheck)
            OnAchieve();
    }
}

public sealed class GroundConditionLogicEffect : GroundConditionCounting
{
    public string? LogicEffectGroupId;
    public int TriggerMaxCount;

    /// <summary>In milliseconds.</summary>
    public long TriggerCooltime;

    private IEnumerator? coolTime;
    private bool isCooltime;

    protected override int MaxCount => TriggerMaxCount;

    public override void Start()
    {
        ResetCount();
        Stop(ref coolTime);
        // A routine stopped midway never reaches the line that clears the flag, so without this
        // the condition could stay deaf after a restart.
        isCooltime = false;
        base.Start();
    }

    protected override void Listen() => Battle.LogicEffectProcessor.LogicEffectHit += LogicEffectProcessor_LogicEffectHit;

    protected override void Unlisten() => Battle.LogicEffectProcessor.LogicEffectHit -= LogicEffectProcessor_LogicEffectHit;

    private void LogicEffectProcessor_LogicEffectHit(object? sender, LogicEffectHitEventArgs e)
    {
        if (!isCooltime && !IsUsedUp && IsInSection && e.GroupId == LogicEffectGroupId
            && Battle.FindCharacter(e.TargetId) is Character character && CarriesId(character))
            OnAchieve();
    }

    /// <summary>
    /// Starts the pause during which hits are dropped, not saved up: a TriggerCooltime of 1500
    /// gives 1.5 seconds, 0 or less gives none.
    /// </summary>
    protected override void OnRearmed()
    {
        if (TriggerCooltime > 0)
            Run(ref coolTime, CoCoolDown());
    }

    private IEnumerator CoCoolDown()
    {
        isCooltime = true;
        yield return new WaitForSeconds(TriggerCooltime * 0.001f);
        isCooltime = false;
    }
}

/// <summary>Fires when the boss's gauge enters the band, and again only after it has left it.</summary>
public sealed class GroundConditionATGCheck : GroundConditionCounting
{
    /// <summary>
    /// The band includes Min and excludes Max: for 100 and 200, a gauge of 100 is inside and one of
    /// 200 is outside.
    /// </summary>
    public long Min;
    public long Max;
    public int MaxTriggerCount;

    /// <summary>
    /// The boss whose gauge is read: the first living one found at Start, replaced by one that
    /// spawns while the condition listens.
    /// </summary>
    private RaidBossCharacter? raidBossCharacter;
    private IEnumerator? coCheck;

    protected override int MaxCount => MaxTriggerCount;

    public override void Start()
    {
        raidBossCharacter = null;
        foreach (var character in Battle.AllAliveCharacters)
            if (raidBossCharacter is null && character is RaidBossCharacter boss)
                raidBossCharacter = boss;
        base.Start();
    }

    protected override void Listen()
    {
        Battle.BattleEntitySpawned += Battle_BattleEntitySpawned;
        Run(ref coCheck, CoCheck());
    }

    protected override void Unlisten()
    {
        Battle.BattleEntitySpawned -= Battle_BattleEntitySpawned;
        Stop(ref coCheck);
    }

    private void Battle_BattleEntitySpawned(object? sender, BattleEntitySpawnedEventArgs e)
    {
        if (e.Entity is RaidBossCharacter boss)
            raidBossCharacter = boss;
    }

    private IEnumerator CoCheck()
    {
        // Begins as outside, so a gauge that already lies in the band achieves at the first test.
        // The gauge is polled, so one that enters and leaves between two tests goes unseen.
        var isInBand = false;
        while (true)
        {
            yield return WaitForLateUpdate.Next;
            if (MaxTriggerCount >= 0 && MaxTriggerCount < TriggerCount)
                yield break;
            // isInBand keeps its value meanwhile. A gauge that was inside before the section
            // changed and is inside on return doesn't count as entering.
            if (raidBossCharacter is not { Alive: true } boss || !IsInSection)
                continue;
            var wasInBand = isInBand;
            isInBand = boss.CurrentActiveGauge >= Min && boss.CurrentActiveGauge < Max;
            if (isInBand && !wasInBand)
                OnAchieve();
        }
    }
}

public sealed class GroundConditionStatusCheck : GroundConditionCounting
{
    public HeroStatus StatusToCheck;
    public int MaxTriggerCount;

    /// <summary>
    /// Those on whom this condition has a StatusAdded handler. List and handlers must change
    /// together, or somebody is subscribed twice or never released.
    /// </summary>
    private readonly List<Character> checkList = [];

    protected override int MaxCount => MaxTriggerCount;

    public override void Start()
    {
        // Unlisten leaves the spawn handler in place, so a restart must take it off before Listen
        // adds it again. Removing a handler that isn't there does nothing.
        Battle.BattleEntitySpawned -= Battle_BattleEntitySpawned;
        base.Start();
    }

    protected override void Listen()
    {
        Battle.BattleEntitySpawned += Battle_BattleEntitySpawned;
        foreach (var character in Battle.AllAliveCharacters)
            Watch(character);
    }

    /// <summary>A character that appears later is watched all the same.</summary>
    protected override void Unlisten()
    {
        foreach (var character in checkList)
            character.StatusAdded -= Character_StatusAdded;
        checkList.Clear();
    }

    private void Watch(Character character)
    {
        if (!CarriesId(character) || checkList.Contains(character))
            return;
        checkList.Add(character);
        character.StatusAdded += Character_StatusAdded;
    }

    private void Battle_BattleEntitySpawned(object? sender, BattleEntitySpawnedEventArgs e)
    {
        if (e.Entity is Character character)
            Watch(character);
    }

    private void Character_StatusAdded(object? sender, StatusAddedEventArgs e)
    {
        if (IsSpent || !IsInSection)
        {
            Unlisten();
            return;
        }
        if (Battle.FindCharacter(e.EntityId) is not Character character || !CarriesId(character))
            return;
        // Asks the character, not the event: a different status added while StatusToCheck is on
        // achieves too. This comes before the test for death so that Dead or Dying can be the
        // status awaited.
        if (character.HasStatus(StatusToCheck))
            OnAchieve();
        if (!character.HasStatus(HeroStatus.Dead) && !character.HasStatus(HeroStatus.Dying))
            return;
        character.StatusAdded -= Character_StatusAdded;
        checkList.Remove(character);
    }
}

/// <summary>All that carry the id are dead, and stay so for a while.</summary>
public sealed class GroundConditionCharactersDead : GroundConditionListening
{
    /// <summary>
    /// SpawnedCharacterDead ignores spawn points still to come, and lets the death of a summoned or
    /// projectile-bound character start the test too. All needs the death of a carrier and no point
    /// left to spawn.
    /// </summary>
    public enum DeadCheckType
    {
        SpawnedCharacterDead = 0,
        All = 1,
    }

    public DeadCheckType DeadCheck;
    /// <summary>
    /// Also asks for the death of summons whose summoner carries the id, whatever ids they carry
    /// themselves.
    /// </summary>
    public bool CheckSummonedCharacterDead;
    public int CheckDelayMilliSecond;

    private IEnumerator? currentCheck;

    public override void Start()
    {
        // A delayed check from the previous run could otherwise still achieve in this one.
        Stop(ref currentCheck);
        base.Start();
    }

    protected override void Listen() => Battle.CharacterDied += Battle_CharacterDied;

    protected override void Unlisten() => Battle.CharacterDied -= Battle_CharacterDied;

    private void Battle_CharacterDied(object? sender, KillEventArgs e) => Run(ref currentCheck, CoCheck(e));

    private IEnumerator CoCheck(KillEventArgs e)
    {
        // With a delay of 2000 the first round passes and waits two seconds, and the second tests
        // again and achieves. If a carrier is alive by then, the routine ends without achieving.
        // Without a delay the first round achieves.
        for (var hasWaited = false; AreAllDead(e.TargetId) && !Achieve; hasWaited = true)
        {
            if (CheckDelayMilliSecond <= 0 || hasWaited)
            {
                OnAchieve();
                yield break;
            }
            yield return new WaitForSeconds(CheckDelayMilliSecond * 0.001f);
        }
    }

    private bool AreAllDead(EntityId deadId)
    {
        if (Battle.FindCharacter(deadId) is not Character dead)
            return false;
        if (DeadCheck == DeadCheckType.All && (!CarriesId(dead) || HasUnspawnedPoint())
            || DeadCheck == DeadCheckType.SpawnedCharacterDead && dead is not (SummonedCharacter or ProjectileBoundCharacter)
            && !CarriesId(dead))
            return false;
        // Without it a list that holds no carrier would pass as all dead; at least one dead one
        // must still be among the active characters.
        var found = false;
        foreach (var character in Battle.AllActiveCharacters)
        {
            if (CheckSummonedCharacterDead && character is SummonedCharacter { Summoner: Character summoner })
            {
                if (!CarriesId(summoner))
                    continue;
                if (summoner.Alive || character.Alive)
                    return false;
                found = true;
            }
            if (!CarriesId(character))
                continue;
            if (character.Alive)
                return false;
            found = true;
        }
        return found;
    }
}
