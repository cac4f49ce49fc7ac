namespace Zorv.Battles;

public enum BattleInputKind
{
    Card = 1,
    Aiming = 2,
    AutoUse = 3,
    SupportCall = 4,
    RaidDamage = 5,
    RaidGroggy = 6,
    RaidDebuff = 7,
    CutSceneFinished = 8,
    GiveUp = 9,
    End = 10,
}

/// <summary>
/// One thing that somebody outside did to a battle. Entities stand in it as ids; members that the kind doesn't use keep their defaults.
/// </summary>
public sealed class BattleInputEntry
{
    /// <summary>The input arrived after this frame, before the next.</summary>
    public int Frame { get; set; }
    public int Number { get; set; }
    public BattleInputKind Kind { get; set; }
    public GroupTag Side { get; set; }

    /// <summary>The place in the hand, or that of the command among the stage's.</summary>
    public int Index { get; set; }
    public Vec3 InputPosition { get; set; }
    public Vec3 GuidePosition { get; set; }
    public Vec3 GuideDirection { get; set; }
    public List<EntityId>? Targets { get; set; }
    public bool AutoTargeting { get; set; }
    public bool IsAutoUse { get; set; }
    public bool IsIgnoreCoolTime { get; set; }
    public bool IsOn { get; set; }
    public long Amount { get; set; }
    public List<RaidMemberDescription>? Members { get; set; }
    public DebuffDescription Debuff { get; set; }
    public BattleEndType EndType { get; set; }
}

/// <summary>The only way into a running battle for screens and the network. What comes in here can be recorded and played again.</summary>
public sealed class BattleInput(Battle battle)
{
    /// <summary>The place of the support unit's card, which lies beside the hand.</summary>
    public const int SupportUnitCard = -1;

    private int number;

    /// <summary>Told of every entry before it acts.</summary>
    public event Action<BattleInputEntry>? Entered;

    /// <summary>
    /// The card's own list of targets is a copy: the card empties it later. A card that has left the hand meanwhile is not played.
    /// </summary>
    public void UseCard(SkillCard card, Vec3 inputPosition, Vec3 guidePosition, Vec3 guideDirection, IReadOnlyList<BattleEntity>? targets,
        bool autoTargeting, bool isAutoUse, bool isIgnoreCoolTime)
    {
        var index = Array.FindIndex(Cards.Hand, slot => slot.SkillCard == card);
        if (index < 0 && Cards.TSSSlot.SkillCard != card)
            return;
        Enter(new BattleInputEntry
        {
            Kind = BattleInputKind.Card,
            Index = index < 0 ? SupportUnitCard : index,
            InputPosition = inputPosition,
            GuidePosition = guidePosition,
            GuideDirection = guideDirection,
            Targets = targets is null ? null : [.. targets.Select(target => target.EntityId)],
            AutoTargeting = autoTargeting,
            IsAutoUse = isAutoUse,
            IsIgnoreCoolTime = isIgnoreCoolTime,
        });
    }

    public void SetAiming(bool isAiming) => Enter(new BattleInputEntry { Kind = BattleInputKind.Aiming, IsOn = isAiming });

    public void SetAutoUse(bool autoUse) => Enter(new BattleInputEntry { Kind = BattleInputKind.AutoUse, IsOn = autoUse });

    public void CallSupport() => Enter(new BattleInputEntry { Kind = BattleInputKind.SupportCall });

    public void UpdateRaidDamage(GroupTag side, IEnumerable<RaidMemberDescription> members) =>
        Enter(new BattleInputEntry { Kind = BattleInputKind.RaidDamage, Side = side, Members = [.. members] });

    public void UpdateRaidGroggy(GroupTag side, long gauge) =>
        Enter(new BattleInputEntry { Kind = BattleInputKind.RaidGroggy, Side = side, Amount = gauge });

    public void SyncRaidDebuff(GroupTag side, DebuffDescription debuff) =>
        Enter(new BattleInputEntry { Kind = BattleInputKind.RaidDebuff, Side = side, Debuff = debuff });

    /// <summary>The stage's script goes on.</summary>
    public void FinishCutScene(GroundCommand command) =>
        Enter(new BattleInputEntry
        {
            Kind = BattleInputKind.CutSceneFinished,
            Index = battle.Ground.Stage.AllCommands().ToList()
            .IndexOf(command)
        });

    /// <summary>The player's team lies down, and the battle runs on to its defeat.</summary>
    public void GiveUp() => Enter(new BattleInputEntry { Kind = BattleInputKind.GiveUp });

    public void End(BattleEndType endType) => Enter(new BattleInputEntry { Kind = BattleInputKind.End, EndType = endType });

    private void Enter(BattleInputEntry entry)
    {
        entry.Frame = battle.CurrentFrame;
        entry.Number = number++;
        Entered?.Invoke(entry);
        Apply(entry);
    }

    private PlayerSkillCardManager Cards => battle.PlayerGroup.PlayerSkillCardManager;

    public void Apply(BattleInputEntry entry)
    {
        switch (entry.Kind)
        {
            case BattleInputKind.Card:
                var card = entry.Index == SupportUnitCard ? Cards.TSSSlot.SkillCard : Cards.Hand[entry.Index].SkillCard;
                var targets = entry.Targets?.ConvertAll(id => battle.FindBattleEntityWithObstacle(id)!);
                targets?.RemoveAll(target => target is null);
                card?.ReceiveInput(entry.InputPosition, entry.GuidePosition, entry.GuideDirection, targets!, entry.AutoTargeting,
                    entry.IsAutoUse, entry.IsIgnoreCoolTime);
                break;
            case BattleInputKind.Aiming:
                Cards.SetBulletTime(entry.IsOn);
                break;
            case BattleInputKind.AutoUse:
                Cards.SetAutoUse(entry.IsOn);
                break;
            case BattleInputKind.SupportCall:
                battle.QueueUseTacticSupport();
                break;
            case BattleInputKind.RaidDamage:
                battle.Enqueue(new UpdateRaidDamageCommand(entry.Side, entry.Members));
                break;
            case BattleInputKind.RaidGroggy:
                battle.Enqueue(new UpdateRaidGroggyGaugeCommand(entry.Side, entry.Amount));
                break;
            case BattleInputKind.RaidDebuff:
                battle.Enqueue(new SyncRaidDebuffCommand(entry.Side, entry.Debuff));
                break;
            case BattleInputKind.CutSceneFinished:
                battle.Ground.Stage.AllCommands().ElementAt(entry.Index).Progress = false;
                break;
            case BattleInputKind.GiveUp:
                LieDown();
                break;
            case BattleInputKind.End:
                battle.EndBattle(entry.EndType);
                break;
        }
    }

    private void LieDown()
    {
        foreach (var character in battle.PlayerGroup.AliveCharacters.ToArray())
            LieDown(character);
        // Those that a skill calls back meanwhile have given up too.
        battle.CharacterRevived += (_, e) =>
        {
            if (e.Character.CharacterGroup == battle.PlayerGroup)
                LieDown(e.Character);
        };
        battle.PlayerGroup.SetHasSurvivorInRetreat(false);
        if (battle.BattleSummary is BattleSummary summary)
            summary.IsAbort = true;
    }

    private static void LieDown(Character character)
    {
        if (character.Alive && character is not (SummonedCharacter or ProjectileBoundCharacter) && !character.IsNPC)
            character.AddStatus(new StatusParams(HeroStatus.Dying, BattleService.MilliSecondToLogicFrame(ConstData.CombatData.DyingTime),
                character, false));
    }
}
