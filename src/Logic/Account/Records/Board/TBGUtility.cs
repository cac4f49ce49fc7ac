/*
 * Turns board game dice and objects into outcomes, and hex cells into JSON text and back. The
 * utility methods keep no state: each compares a dice total or an object type with bounds handed
 * to it. The converter writes a cell through one text format and reads that same format back,
 * giving the invalid cell rather than throwing on malformed text.
 */
using System.Globalization;
using Newtonsoft.Json;

namespace Zorv.Accounts;

public enum TBGObjectInteractionType
{
    None = 0,
    Encounter = 1,
    Portal = 2,
}

public enum TBGEncounterState
{
    None = 0,
    Active = 1,
    Disposing = 2,
}

public enum TBGDiceRollResult
{
    Failure = 0,
    Success = 1,
    CriticalSuccess = 2,
}

public enum TBGPreBattleOption
{
    Attack = 0,
    RunAway = 1,
}

public enum TBGPostBattleOption
{
    Retry = 0,
    Retreat = 1,
}

/// <summary>What dice and objects of the board game mean.</summary>
public static class TBGUtility
{
    /// <summary>
    /// Relies on the declaration order of TBGObjectType, as every value from EnemyBoss through
    /// TreasureBox counts; a null object gives false.
    /// </summary>
    public static bool HasEncounter(TBGObjectInfo? objectInfo) =>
        objectInfo?.ObjectType is >= TBGObjectType.EnemyBoss and <= TBGObjectType.TreasureBox;

    public static TBGDiceRollResult GetDiceRollResult(TBGEncounterOptionInfo option, IEnumerable<int> dices)
    {
        // The higher bar must be tested first, since a total that clears it normally clears the
        // lower one too. With bars 7 and 11, a roll of 5 and 6 is critical, 3 and 4 succeeds, and
        // 2 and 4 fails.
        var sum = dices.Sum();
        if (sum >= option.OptionGreatSuccessOrHigherDiceCount)
            return TBGDiceRollResult.CriticalSuccess;
        return sum >= option.OptionSuccessOrHigherDiceCount ? TBGDiceRollResult.Success : TBGDiceRollResult.Failure;
    }

    public static TBGDiceRollResult CalcDiceRunAwayResult(TBGEncounterOptionInfo option, IEnumerable<int> dices) =>
        dices.Sum() >= option.RunawayOrHigherDiceCount ? TBGDiceRollResult.Success : TBGDiceRollResult.Failure;

    public static bool IsSuccess(TBGDiceRollResult result) => result is TBGDiceRollResult.Success or TBGDiceRollResult.CriticalSuccess;
}

/// <summary>A cell as "x,y,z"; what isn't three whole numbers is no cell.</summary>
public sealed class TBGHexLocationConverter : JsonConverter<HexLocation>
{
    public static string ConvertTo(HexLocation location) =>
        string.Format(CultureInfo.InvariantCulture, "{0},{1},{2}", location.X, location.Y, location.Z);

    public override void WriteJson(JsonWriter writer, HexLocation value, JsonSerializer serializer) => writer.WriteValue(ConvertTo(value));

    /// <summary>
    /// Exactly three pieces are needed, so "1,2" and a JSON null both become Invalid, while
    /// "1,-2,1" gives a cell.
    /// </summary>
    public override HexLocation ReadJson(JsonReader reader, Type objectType, HexLocation existingValue, bool hasExistingValue,
        JsonSerializer serializer) =>
        reader.Value is string text && text.Split(',') is [var x, var y, var z] && TryRead(x, out var first) && TryRead(y, out var second)
            && TryRead(z, out var third) ? new(first, second, third) : HexLocation.Invalid;

    private static bool TryRead(string text, out int number) =>
        int.TryParse(text, NumberStyles.Integer, CultureInfo.InvariantCulture, out number);
}
