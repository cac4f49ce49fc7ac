/*
 * Translates between a call's Protocol value and the number sent for it, in both directions. A
 * substituted call becomes First plus its value times Tables plus the checksum's remainder; a call
 * in Unchanged keeps its value. TryRestore undoes this and checks the remainder against the same
 * checksum, so both sides must use the same crc, Tables and First.
 */
namespace Zorv.Network;

/// <summary>
/// The number that stands for a call in the gateway's envelope. It depends on the envelope's checksum, so the same call rarely looks the
/// same twice.
/// </summary>
public sealed class ProtocolConverter
{
    /// <summary>
    /// The remainder runs from 0 to 98, less than one step between two calls, so the division in
    /// TryRestore gives back exactly one call.
    /// </summary>
    private const int Tables = 99;
    /// <summary>
    /// Divides the two kinds of number: an unchanged call must have a value below this, or
    /// TryRestore would take it for a substituted one.
    /// </summary>
    private const int First = 100_000;

    public static ProtocolConverter Instance { get; set; } = new();

    /// <summary>Calls that keep their own number.</summary>
    private static readonly HashSet<Protocol> Unchanged =
    [
        Protocol.Common_Cheat, Protocol.Error, Protocol.None, Protocol.Item_AutoSynth, Protocol.Mission_GuideMissionSeasonList,
        Protocol.Cafe_ApplyTemplate, Protocol.ContentSweep_MultiSweep, Protocol.ContentSweep_MultiSweepPresetList,
        Protocol.ContentSweep_SetMultiSweepPreset, Protocol.EventContent_DiceRaceUseItem, Protocol.MiniGame_ShootingLobby,
        Protocol.MiniGame_ShootingBattleEnter, Protocol.MiniGame_ShootingBattleResult, Protocol.MiniGame_ShootingSweep,
        Protocol.MiniGame_TableBoardSync, Protocol.MiniGame_TableBoardMove, Protocol.MiniGame_TableBoardEncounterInput,
        Protocol.MiniGame_TableBoardBattleEncounter, Protocol.MiniGame_TableBoardBattleRunAway, Protocol.MiniGame_TableBoardClearThema,
        Protocol.MiniGame_TableBoardUseItem, Protocol.MiniGame_TableBoardResurrect, Protocol.MiniGame_TableBoardSweep,
        Protocol.EliminateRaid_Login, Protocol.EliminateRaid_Lobby, Protocol.EliminateRaid_OpponentList, Protocol.EliminateRaid_GetBestTeam,
        Protocol.EliminateRaid_CreateBattle, Protocol.EliminateRaid_EnterBattle, Protocol.EliminateRaid_EndBattle,
        Protocol.EliminateRaid_GiveUp, Protocol.EliminateRaid_Sweep, Protocol.EliminateRaid_SeasonReward,
        Protocol.EliminateRaid_RankingReward, Protocol.Attachment_Get, Protocol.Attachment_EmblemList, Protocol.Attachment_EmblemAcquire,
        Protocol.Attachment_EmblemAttach, Protocol.Queuing_GetTicket,
    ];

    /// <summary>
    /// Must stay below Unchanged, since static fields are initialised in textual order and Except
    /// throws on null. A new Protocol member is substituted unless it is listed there.
    /// </summary>
    private static readonly HashSet<Protocol> Substituted = [.. Enum.GetValues<Protocol>().Except(Unchanged)];

    /// <summary>
    /// With crc 100 and a call of value 5 this gives 100000 + 5 * 99 + 1 = 100496. A value that the
    /// enum doesn't define is passed through as it is.
    /// </summary>
    public int TypeConversion(uint crc, Protocol protocol) =>
        Substituted.Contains(protocol) ? First + (int)protocol * Tables + (int)(crc % Tables) : (int)protocol;

    /// <summary>The server's side: false for a number that no call gives under that checksum.</summary>
    public bool TryRestore(uint crc, int number, out Protocol protocol)
    {
        if (number < First)
        {
            // The out value is set even when the result is false, so callers must look at the
            // result first.
            protocol = (Protocol)number;
            return Unchanged.Contains(protocol);
        }
        // For 100496 this is 496 / 99 = 5, and the remainder 1 has to equal crc % 99.
        protocol = (Protocol)((number - First) / Tables);
        return (number - First) % Tables == crc % Tables && Substituted.Contains(protocol);
    }
}
