/*
 * Plays out what happens when the piece meets an object on the board. A factory picks the class by
 * the object's type, the board initializes it to its first stage, and each input by the player
 * then moves it on until its state is Disposing; the board has to dispose of it afterwards. An
 * encounter keeps just the id of its object and finds it on the current map, where it records
 * damage, choices and whether the object is spent. Dice, items and the event handler also belong
 * to the board that is passed in. A converter stores the type with the record and picks the class
 * from it when reading.
 */
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;
using Newtonsoft.Json.Serialization;

namespace Zorv.Accounts;

/// <summary>What the piece has met, and how far it has come with it. Each kind takes the player's choices in stages of its own.</summary>
[JsonConverter(typeof(TBGEncounterDBConverter))]
public abstract class TBGEncounterDB
{
    /// <summary>
    /// Cached after the first lookup that succeeds, so the id should be set before the info is
    /// read.
    /// </summary>
    private TBGEncounterInfo? encounterInfo;

    protected TBGEncounterDB()
    {
    }

    protected TBGEncounterDB(long encounterId, long invokerServerId, TBGObjectType objectType)
    {
        EncounterId = encounterId;
        InvokerServerId = invokerServerId;
        ObjectType = (int)objectType;
    }

    [JsonIgnore]
    public TBGEncounterInfo? EncounterInfo =>
        encounterInfo ??= DataManager.Need<MiniGameTableBoardData>().TryGetEncounterInfo(EncounterId, out var info) ? info : null;

    [JsonProperty("eid")] public long EncounterId { get; set; }
    [JsonProperty("oid")] public long InvokerServerId { get; set; }

    /// <summary>A `TBGObjectType`, by which the record's class is known.</summary>
    [JsonProperty("type")] public int ObjectType { get; set; }

    /// <summary>Its fee was due, so it counts for what lasts a number of encounters.</summary>
    [JsonProperty("itm")] public bool ShouldDecreaseItemEffectCounter { get; set; }

    [JsonIgnore] public abstract TBGEncounterState EncounterState { get; }
    [JsonIgnore] public abstract int EncounterStageCode { get; }

    /// <summary>
    /// Null for a type without an encounter, which the board takes as nothing having been met. A
    /// box is real where its object's fake mark is false, and that answer is copied into the
    /// record.
    /// </summary>
    public static TBGEncounterDB? CreateEncounterDB(TBGHexaObjectDB objectDB, TBGObjectInfo objectInfo) => objectInfo.ObjectType switch
    {
        TBGObjectType.EnemyBoss or TBGObjectType.EnemyMinion =>
            new TBGBattleEncounterDB(objectDB.EncounterId, objectDB.ServerId, objectInfo.ObjectType),
        TBGObjectType.Random => new TBGRandomEncounterDB(objectDB.EncounterId, objectDB.ServerId),
        TBGObjectType.Facility => new TBGFacilityEncounterDB(objectDB.EncounterId, objectDB.ServerId),
        TBGObjectType.TreasureBox =>
            new TBGTreasureBoxEncounterDB(objectDB.EncounterId, objectDB.ServerId, objectDB.IsFakeTreasure == false),
        _ => null,
    };

    /// <summary>
    /// Sets the first stage. The board calls it after the encounter has become the current one and
    /// before the fee is taken.
    /// </summary>
    public abstract void Initialize(TBGBoardSaveDB saveDB, TBGHexaObjectDB objectDB, TBGObjectInfo objectInfo);

    /// <summary>False with a message when the stage doesn't take that choice; then nothing has changed.</summary>
    public abstract bool ProcessInput(IRandomService random, TBGBoardSaveDB saveDB, int optionIndex, out string? errorMessage);

    /// <summary>
    /// Searches the current map alone, so the result is null when there is no map or the object
    /// isn't on it.
    /// </summary>
    protected TBGHexaObjectDB? InvokerOf(TBGBoardSaveDB saveDB) => saveDB.CurrentMap?.Objects.GetValueOrDefault(InvokerServerId);

    protected string NoInvoker => $"encounter object '{InvokerServerId}' is not exists for {EncounterId}";

    /// <summary>
    /// The option is usable only after true; on failure it may be null despite its type.
    /// </summary>
    protected bool TryGetOption(int slot, out TBGEncounterOptionInfo option)
    {
        option = null!;
        return EncounterInfo is TBGEncounterInfo info
            && DataManager.Need<MiniGameTableBoardData>().TryGetEncounterOptionInfoByOptionGroupId(info.OptionGroupId, out var options)
            && options.TryGetValue(slot, out option!);
    }

    /// <summary>A roll's result is remembered by the dice: failures make the next one better.</summary>
    protected static void Note(TBGPlayerDB player, TBGDiceRollResult result)
    {
        if (TBGUtility.IsSuccess(result))
            player.OnDicePlaySuccess();
        else
            player.OnDicePlayFailure();
    }

    /// <summary>
    /// Gives up to two things that don't depend on each other: for a box the theme's reward, then
    /// for any kind the item that the option promises. Rows that are missing give nothing and raise
    /// no error, so the encounter goes on.
    /// </summary>
    protected static void GiveEncounterReward(TBGBoardSaveDB saveDB, TBGEncounterDB encounter, TBGEncounterOptionInfo option)
    {
        var rows = DataManager.Need<MiniGameTableBoardData>();
        if (encounter is TBGTreasureBoxEncounterDB box)
        {
            // An empty box has a reward row of its own, looked up by event, theme and round like
            // the real one.
            var type = box.IsRealTreasure ? MiniGameTBGThemaRewardType.TreasureReward : MiniGameTBGThemaRewardType.EmptyTreasureReward;
            if (rows.TryGetThemaRewardInfo(saveDB.EventContentId, saveDB.ThemaIndex, saveDB.Round, type, out var reward))
                saveDB.EventHandler.onReceiveRewardAsParcel?.Invoke([.. reward.Rewards]);
        }
        if (option.OptionSuccessType != TBGOptionSuccessType.TBGItemAcquire
            || !rows.TryGetItemInfo(option.OptionSuccessParameter, out var item))
            return;
        // Dice take no slot: they replace the ones in use, and the item callback is not raised for
        // them.
        if (item.ItemType == TBGItemType.Dice)
        {
            saveDB.Player.DiceId = item.UniqueId;
            return;
        }
        // A full bag is no failure here; the callback learns of it from the slot.
        saveDB.Player.TryGiveItem(item, out _, out var slot);
        saveDB.EventHandler.onReceiveRewardAsTBGItem?.Invoke(item.UniqueId, slot);
    }
}

/// <summary>An enemy: he is fought with dice, or fled from.</summary>
public class TBGBattleEncounterDB : TBGEncounterDB
{
    /// <summary>
    /// The order matters, because the state is read from ranges: 1 to 4 are active and 5 to 7 are
    /// exits. A new stage has to be placed inside the range it belongs to.
    /// </summary>
    public enum TBGBattleEncounterStage
    {
        None = 0,
        BeforeStoryOption = 1,
        PreBattlePhase = 2,
        InBattlePhase = 3,
        PostBattlePhase = 4,
        ExitRunAway = 5,
        ExitBattleVictory = 6,
        ExitBattleRetreat = 7,
    }

    public TBGBattleEncounterDB()
    {
    }

    public TBGBattleEncounterDB(long encounterId, long invokerServerId, TBGObjectType objectType)
        : base(encounterId, invokerServerId, objectType)
    {
    }

    [JsonProperty("st")] public TBGBattleEncounterStage Stage { get; set; }

    public override TBGEncounterState EncounterState => Stage switch
    {
        >= TBGBattleEncounterStage.BeforeStoryOption and <= TBGBattleEncounterStage.PostBattlePhase => TBGEncounterState.Active,
        >= TBGBattleEncounterStage.ExitRunAway and <= TBGBattleEncounterStage.ExitBattleRetreat => TBGEncounterState.Disposing,
        _ => TBGEncounterState.None,
    };

    public override int EncounterStageCode => (int)Stage;

    /// <summary>
    /// Whether the story choice is skipped is up to the enemy, so meeting him again can lead
    /// straight to the choice between attack and flight.
    /// </summary>
    public override void Initialize(TBGBoardSaveDB saveDB, TBGHexaObjectDB objectDB, TBGObjectInfo objectInfo) =>
        Stage = objectDB.CanSkipBeforeStory ? TBGBattleEncounterStage.PreBattlePhase : TBGBattleEncounterStage.BeforeStoryOption;

    /// <summary>
    /// The stage decides what the option index means. In an exit stage no case applies, and the
    /// input is accepted without effect.
    /// </summary>
    public override bool ProcessInput(IRandomService random, TBGBoardSaveDB saveDB, int optionIndex, out string? errorMessage)
    {
        errorMessage = null;
        if (InvokerOf(saveDB) is not TBGHexaObjectDB enemy)
            errorMessage = NoInvoker;
        else
            switch (Stage)
            {
                case TBGBattleEncounterStage.BeforeStoryOption:
                    // Kept on the enemy and not in the encounter, so it outlasts this meeting.
                    enemy.BeforeStoryOption = optionIndex;
                    Stage = TBGBattleEncounterStage.PreBattlePhase;
                    break;
                case TBGBattleEncounterStage.PreBattlePhase:
                    errorMessage = ChooseBefore(random, saveDB, enemy, (TBGPreBattleOption)optionIndex);
                    break;
                case TBGBattleEncounterStage.InBattlePhase:
                    // The option index is ignored here: each input in this stage is one roll.
                    errorMessage = Fight(random, saveDB, enemy);
                    break;
                case TBGBattleEncounterStage.PostBattlePhase:
                    errorMessage = ChooseAfter(saveDB, (TBGPostBattleOption)optionIndex);
                    break;
                case TBGBattleEncounterStage.None:
                    errorMessage = "invalid encounter stage";
                    break;
            }
        return errorMessage == null;
    }

    private string? ChooseBefore(IRandomService random, TBGBoardSaveDB saveDB, TBGHexaObjectDB enemy, TBGPreBattleOption option)
    {
        // The index was cast unchecked, so a number outside the enum has to be turned away here.
        if (!Enum.IsDefined(option))
            return $"invalid encounter option for {nameof(TBGPreBattleOption)} : {(int)option}";
        if (option == TBGPreBattleOption.Attack)
        {
            Stage = TBGBattleEncounterStage.InBattlePhase;
            return null;
        }
        // Looked up before the roll, so a refusal uses up no dice and changes no stage.
        if (!TryGetOption(0, out var row))
            return "invalid encounter option selected";
        var dices = saveDB.Player.RollDice(random);
        var result = TBGUtility.CalcDiceRunAwayResult(row, dices);
        saveDB.EventHandler.onPlayerDiceRolled?.Invoke(dices, result);
        // A failed flight doesn't end the encounter but leads into the fight.
        Stage = TBGUtility.IsSuccess(result) ? TBGBattleEncounterStage.ExitRunAway : TBGBattleEncounterStage.InBattlePhase;
        // Only what this encounter took comes back, and then it is due again: each flight would else earn a fee.
        if (TBGUtility.IsSuccess(result) && ShouldDecreaseItemEffectCounter && enemy.ObjectInfo?.Cost is ParcelInfo fee)
        {
            saveDB.EventHandler.onReceiveRewardAsParcel?.Invoke([fee]);
            // With a fee of 10, the player gets 10 back and owes 10 at the next meeting. If the
            // mark stayed, that meeting would be free.
            enemy.EncounterCostAlreadyPaid = false;
        }
        Note(saveDB.Player, result);
        return null;
    }

    /// <summary>
    /// Plays one exchange with a single roll: a failure hurts the player, a success the enemy, and
    /// a better result hits him with the critical damage. It then ends in victory, in retreat when
    /// the player is dead, or in the choice whether to go on. The event must have a season, since
    /// the damage comes from there.
    /// </summary>
    private string? Fight(IRandomService random, TBGBoardSaveDB saveDB, TBGHexaObjectDB enemy)
    {
        if (!TryGetOption(0, out var row))
            return "invalid encounter option selected";
        var player = saveDB.Player;
        var dices = player.RollDice(random);
        var result = TBGUtility.GetDiceRollResult(row, dices);
        var season = saveDB.SeasonInfo!;
        if (result == TBGDiceRollResult.Failure)
            player.Damage(season.AttackDamage);
        else
            enemy.Damage(result == TBGDiceRollResult.Success ? season.AttackDamage : season.CriticalAttackDamage);
        Note(player, result);
        if (enemy.HitPoint is <= 0)
        {
            // Takes the enemy off the board for later moves, so the reward can't be earned twice.
            enemy.Activated = false;
            GiveEncounterReward(saveDB, this, row);
            Stage = TBGBattleEncounterStage.ExitBattleVictory;
        }
        else
            Stage = player.IsDead ? TBGBattleEncounterStage.ExitBattleRetreat : TBGBattleEncounterStage.PostBattlePhase;
        // Raised after damage and stage have been set, so a listener sees the outcome. The roll
        // for a flight is reported before the stage changes.
        saveDB.EventHandler.onPlayerDiceRolled?.Invoke(dices, result);
        return null;
    }

    private string? ChooseAfter(TBGBoardSaveDB saveDB, TBGPostBattleOption option)
    {
        if (!Enum.IsDefined(option))
            return $"invalid encounter option for {nameof(TBGPostBattleOption)} : {(int)option}";
        if (option == TBGPostBattleOption.Retreat)
        {
            // The enemy stays active and keeps the damage he has taken.
            Stage = TBGBattleEncounterStage.ExitBattleRetreat;
            return null;
        }
        // The round just fought is settled before the next is paid. In the other order, a payment
        // made now would set the mark and count the effects down at once.
        saveDB.FinalizeEncounter();
        saveDB.PayCostEncounter();
        Stage = TBGBattleEncounterStage.InBattlePhase;
        return null;
    }
}

/// <summary>A stranger with an offer, decided by the dice.</summary>
public class TBGRandomEncounterDB : TBGEncounterDB
{
    /// <summary>
    /// Two stages wait for input, first the story choice and then the offer; one roll leads to the
    /// exit.
    /// </summary>
    public enum TBGRandomEncounterStage
    {
        None = 0,
        BeforeStoryOption = 1,
        EncounterOption = 2,
        Exit = 3,
    }

    /// <summary>
    /// Sets the type even without arguments, because the converter needs it to find the class
    /// again.
    /// </summary>
    public TBGRandomEncounterDB() => ObjectType = (int)TBGObjectType.Random;

    public TBGRandomEncounterDB(long encounterId, long invokerServerId) : base(encounterId, invokerServerId, TBGObjectType.Random)
    {
    }

    [JsonProperty("st")] public TBGRandomEncounterStage Stage { get; set; }
    [JsonProperty("ec")] public int EncounterOptionChoice { get; set; }

    public override TBGEncounterState EncounterState => Stage switch
    {
        TBGRandomEncounterStage.BeforeStoryOption or TBGRandomEncounterStage.EncounterOption => TBGEncounterState.Active,
        TBGRandomEncounterStage.Exit => TBGEncounterState.Disposing,
        _ => TBGEncounterState.None,
    };

    public override int EncounterStageCode => (int)Stage;

    public override void Initialize(TBGBoardSaveDB saveDB, TBGHexaObjectDB objectDB, TBGObjectInfo objectInfo) =>
        Stage = TBGRandomEncounterStage.BeforeStoryOption;

    public override bool ProcessInput(IRandomService random, TBGBoardSaveDB saveDB, int optionIndex, out string? errorMessage)
    {
        errorMessage = null;
        // Checked before the stage, so a missing object is an error even after the exit.
        if (InvokerOf(saveDB) is not TBGHexaObjectDB stranger)
            errorMessage = NoInvoker;
        else if (Stage == TBGRandomEncounterStage.BeforeStoryOption)
        {
            stranger.BeforeStoryOption = optionIndex;
            Stage = TBGRandomEncounterStage.EncounterOption;
        }
        else if (Stage == TBGRandomEncounterStage.EncounterOption)
            errorMessage = Try(random, saveDB, stranger, optionIndex);
        else if (Stage != TBGRandomEncounterStage.Exit)
            errorMessage = "invalid encounter stage";
        return errorMessage == null;
    }

    /// <summary>
    /// There is one try: whether the roll succeeds or not, the stranger is spent and the encounter
    /// ends. Success alone brings the reward, and both results are noted for the next roll.
    /// </summary>
    private string? Try(IRandomService random, TBGBoardSaveDB saveDB, TBGHexaObjectDB stranger, int optionIndex)
    {
        // A slot that isn't offered is refused before the dice are rolled, and the player can
        // choose again.
        if (!TryGetOption(optionIndex, out var row))
            return "invalid encounter option selected";
        var dices = saveDB.Player.RollDice(random);
        var result = TBGUtility.GetDiceRollResult(row, dices);
        if (TBGUtility.IsSuccess(result))
            GiveEncounterReward(saveDB, this, row);
        Note(saveDB.Player, result);
        Stage = TBGRandomEncounterStage.Exit;
        EncounterOptionChoice = optionIndex;
        stranger.Activated = false;
        // Comes last, so a listener finds the reward given and the stage at its exit.
        saveDB.EventHandler.onPlayerDiceRolled?.Invoke(dices, result);
        return null;
    }
}

/// <summary>A stall: the player takes one of the things on offer.</summary>
public class TBGFacilityEncounterDB : TBGEncounterDB
{
    public enum TBGFacilityEncounterStage
    {
        None = 0,
        EncounterOption = 1,
        Exit = 2,
    }

    public TBGFacilityEncounterDB() => ObjectType = (int)TBGObjectType.Facility;

    public TBGFacilityEncounterDB(long encounterId, long invokerServerId) : base(encounterId, invokerServerId, TBGObjectType.Facility)
    {
    }

    [JsonProperty("st")] public TBGFacilityEncounterStage Stage { get; set; }
    [JsonProperty("ec")] public int EncounterOptionChoice { get; set; }

    public override TBGEncounterState EncounterState => Stage switch
    {
        TBGFacilityEncounterStage.EncounterOption => TBGEncounterState.Active,
        TBGFacilityEncounterStage.Exit => TBGEncounterState.Disposing,
        _ => TBGEncounterState.None,
    };

    public override int EncounterStageCode => (int)Stage;

    /// <summary>
    /// There is no story choice here; the offer is open from the start.
    /// </summary>
    public override void Initialize(TBGBoardSaveDB saveDB, TBGHexaObjectDB objectDB, TBGObjectInfo objectInfo) =>
        Stage = TBGFacilityEncounterStage.EncounterOption;

    public override bool ProcessInput(IRandomService random, TBGBoardSaveDB saveDB, int optionIndex, out string? errorMessage)
    {
        errorMessage = null;
        // A repeated input after the choice succeeds without effect, so it gives no second reward.
        // This stands before the lookup and therefore needs no object.
        if (Stage == TBGFacilityEncounterStage.Exit)
            return true;
        if (InvokerOf(saveDB) is not TBGHexaObjectDB stall)
            errorMessage = NoInvoker;
        else if (!TryGetOption(optionIndex, out var row))
            errorMessage = "invalid encounter option selected";
        else
        {
            // No dice are involved: a valid slot is enough, and its reward is given at once.
            GiveEncounterReward(saveDB, this, row);
            Stage = TBGFacilityEncounterStage.Exit;
            EncounterOptionChoice = optionIndex;
            // A stall serves once; afterwards the board no longer starts an encounter with it.
            stall.Activated = false;
        }
        return errorMessage == null;
    }
}

/// <summary>A box. Behind the real one the player may end the theme, or go on and open the others, too.</summary>
public class TBGTreasureBoxEncounterDB : TBGEncounterDB
{
    /// <summary>
    /// The first two stages wait for input. The three exits tell the caller why it ended: an empty
    /// box, the end of the theme, or going on.
    /// </summary>
    public enum TBGTreasureEncounterStage
    {
        None = 0,
        PreReceiveReward = 1,
        PostReceiveReward = 2,
        ExitTreasureFake = 3,
        ExitToClearThema = 4,
        ExitToContinue = 5,
    }

    public TBGTreasureBoxEncounterDB() => ObjectType = (int)TBGObjectType.TreasureBox;

    public TBGTreasureBoxEncounterDB(long encounterId, long invokerServerId, bool isRealTreasure)
        : base(encounterId, invokerServerId, TBGObjectType.TreasureBox) => IsRealTreasure = isRealTreasure;

    [JsonProperty("st")] public TBGTreasureEncounterStage Stage { get; set; }
    /// <summary>
    /// Stored with the encounter, so a record that was read back knows it without asking the map.
    /// </summary>
    [JsonProperty("real")] public bool IsRealTreasure { get; set; }

    public override TBGEncounterState EncounterState => Stage switch
    {
        TBGTreasureEncounterStage.PreReceiveReward or TBGTreasureEncounterStage.PostReceiveReward => TBGEncounterState.Active,
        >= TBGTreasureEncounterStage.ExitTreasureFake and <= TBGTreasureEncounterStage.ExitToContinue => TBGEncounterState.Disposing,
        _ => TBGEncounterState.None,
    };

    public override int EncounterStageCode => (int)Stage;

    /// <summary>
    /// Hit points above 0 mean that the box is still closed. One that was opened before gives
    /// nothing again: the real one goes straight to the choice, the other to its exit.
    /// </summary>
    public override void Initialize(TBGBoardSaveDB saveDB, TBGHexaObjectDB objectDB, TBGObjectInfo objectInfo)
    {
        if (objectDB.HitPoint is > 0)
            Stage = TBGTreasureEncounterStage.PreReceiveReward;
        else
            Stage = IsRealTreasure ? TBGTreasureEncounterStage.PostReceiveReward : TBGTreasureEncounterStage.ExitTreasureFake;
    }

    public override bool ProcessInput(IRandomService random, TBGBoardSaveDB saveDB, int optionIndex, out string? errorMessage)
    {
        // In the remaining stages an input is accepted and changes nothing. The option index plays
        // no part in any stage.
        errorMessage = Stage switch
        {
            TBGTreasureEncounterStage.PreReceiveReward => Open(saveDB),
            TBGTreasureEncounterStage.PostReceiveReward => GoOn(saveDB),
            _ => null,
        };
        return errorMessage == null;
    }

    /// <summary>
    /// Takes the place of an input when the player wants to end the theme, and is refused until the
    /// real box has been opened. It changes the stage alone; disposing of the encounter and
    /// entering the next theme are left to the caller.
    /// </summary>
    public bool ClearThema()
    {
        if (Stage != TBGTreasureEncounterStage.PostReceiveReward || !IsRealTreasure)
            return false;
        Stage = TBGTreasureEncounterStage.ExitToClearThema;
        return true;
    }

    // Everything is checked before it pays: a refused opening would else pay again.
    private string? Open(TBGBoardSaveDB saveDB)
    {
        var group = EncounterInfo?.OptionGroupId ?? 0;
        if (!DataManager.Need<MiniGameTableBoardData>().TryGetEncounterOptionInfoByOptionGroupId(group, out var options))
            return $"failed to get data about encounter option group id : {group}";
        if (InvokerOf(saveDB) is not TBGHexaObjectDB box)
            return NoInvoker;
        // The player has no choice of option here, so the group's first one stands for the box.
        GiveEncounterReward(saveDB, this, options.Values.First());
        // Marks the box as opened, which is what keeps a later meeting from paying again.
        box.HitPoint = 0;
        Stage = IsRealTreasure ? TBGTreasureEncounterStage.PostReceiveReward : TBGTreasureEncounterStage.ExitTreasureFake;
        // The real box stays active, so the player can come back to it and end the theme then.
        if (!IsRealTreasure)
            box.Activated = false;
        return null;
    }

    private string? GoOn(TBGBoardSaveDB saveDB)
    {
        if (!IsRealTreasure)
        {
            Stage = TBGTreasureEncounterStage.ExitTreasureFake;
            return null;
        }
        if (InvokerOf(saveDB) is not TBGHexaObjectDB box)
            return $"failed to find object {InvokerServerId} in map";
        box.BeforeStoryOption = 0;
        // Leaves the box active and the theme running, with the remaining boxes still to be
        // opened.
        Stage = TBGTreasureEncounterStage.ExitToContinue;
        return null;
    }
}

/// <summary>The kind that the record tells decides its class.</summary>
public sealed class TBGEncounterDBConverter : JsonConverter
{
    /// <summary>
    /// A second serializer whose resolver ignores this converter for the concrete classes. Both
    /// directions go through it, so the settings of the calling serializer don't apply inside an
    /// encounter.
    /// </summary>
    private static readonly JsonSerializer Plain = JsonSerializer.Create(new(JsonService.PlainObjectSerializeSetting)
    {
        ContractResolver = new TBGEncounterDBSpecifiedConcreteClassConverter(),
    });

    public override bool CanConvert(Type objectType) => typeof(TBGEncounterDB).IsAssignableFrom(objectType);

    public override object? ReadJson(JsonReader reader, Type objectType, object? existingValue, JsonSerializer serializer)
    {
        if (reader.TokenType == JsonToken.Null)
            return null;
        // Loaded as a whole first, because the type may stand behind other members and is needed
        // before an object can be created.
        var record = JObject.Load(reader);
        // A record without a type ends in the exception just like an unknown one. A new kind has
        // to be added here as well as in the factory.
        var type = (TBGObjectType?)(int?)record["type"] switch
        {
            TBGObjectType.EnemyBoss or TBGObjectType.EnemyMinion => typeof(TBGBattleEncounterDB),
            TBGObjectType.Random => typeof(TBGRandomEncounterDB),
            TBGObjectType.Facility => typeof(TBGFacilityEncounterDB),
            TBGObjectType.TreasureBox => typeof(TBGTreasureBoxEncounterDB),
            var other => throw new NotImplementedException($"There is no encounter of type {other}."),
        };
        return record.ToObject(type, Plain);
    }

    public override void WriteJson(JsonWriter writer, object? value, JsonSerializer serializer)
    {
        // A board without an encounter is written as null and read back as null.
        if (value == null)
            writer.WriteNull();
        else
            JObject.FromObject(value, Plain).WriteTo(writer);
    }
}

/// <summary>Reads and writes the concrete classes by their members, or the converter would call itself without end.</summary>
public sealed class TBGEncounterDBSpecifiedConcreteClassConverter : DefaultContractResolver
{
    /// <summary>
    /// The concrete classes inherit the converter attribute from their base. Returning null makes
    /// Json.NET fall back to their members; the abstract base still resolves as usual.
    /// </summary>
    protected override JsonConverter? ResolveContractConverter(Type objectType) =>
        typeof(TBGEncounterDB).IsAssignableFrom(objectType) && !objectType.IsAbstract ? null : base.ResolveContractConverter(objectType);
}
