/*
 * Brings the differing result messages of the server into one record, so that a result screen
 * needs a single reaction. Hear subscribes the listener to each message type and maps its fields;
 * UIBattleEnd passes its TakeAnswer as the reaction. The error code is handed on unchecked, so the
 * reaction has to look at it before it uses the rewards.
 */
namespace Zorv.Screens;

/// <summary>What the server said to a battle's result, whichever call told it.</summary>
internal sealed record BattleResultAnswer(WebAPIErrorCode Error, long Rank, Dictionary<RewardTag, List<ParcelInfo>> Rewards,
    List<RewardConfirmData>? Confirmations)
{
    /// <summary>From now on until the listener's end, while it is active.</summary>
    public static void Hear(Behaviour listener, Action<BattleResultAnswer> react)
    {
        // The rank comes only from the two tactic results of campaign and event; the other
        // messages pass 0.
        listener.Hear<CampaignTacticResultResponseMessage>(told =>
            react(new(told.Error, told.TacticRank, told.Rewards, told.RewardConfirmDatas)));
        listener.Hear<CampaignSubStageResultResponseMessage>(told => react(new(told.Error, 0, told.Rewards, told.RewardConfirmDatas)));
        listener.Hear<CampaignTutorialRewardMessage>(told => react(new(told.Error, 0, told.Rewards, told.RewardConfirmDatas)));
        listener.Hear<EventContentTacticResultResponseMessage>(told =>
            react(new(told.Error, told.TacticRank, told.Rewards, told.RewardConfirmDatas)));
        listener.Hear<EventContentSubStageResultResponseMessage>(told => react(new(told.Error, 0, told.Rewards, told.RewardConfirmDatas)));
        listener.Hear<EventContentMainGroundStageResultResponseMessage>(told =>
            react(new(told.Error, 0, told.Rewards, told.RewardConfirmDatas)));
        listener.Hear<ScenarioTacticResultResponseMessage>(told => react(new(told.Error, 0, [], null)));
        listener.Hear<WeekDungeonBattleResultResponseMessage>(told =>
            react(new(told.Error, 0, Plain(told.RewardParcelInfos), told.RewardConfirmDatas)));
        // Here RewardParcelInfos is already sorted by tag, unlike the plain lists of the same name
        // that go through Plain.
        listener.Hear<SchoolDungeonBattleResultResponseMessage>(told => react(new(told.Error, 0, told.RewardParcelInfos, null)));
        listener.Hear<ConquestConquerWithBattleResultNetworkMessage>(told =>
            react(new(told.Error, 0, Plain(told.RewardParcelInfos), told.RewardConfirmDatas)));
    }

    /// <summary>
    /// A null or empty list gives an empty dictionary, not a Default tag without parcels.
    /// </summary>
    private static Dictionary<RewardTag, List<ParcelInfo>> Plain(List<ParcelInfo>? parcels) =>
        parcels is { Count: > 0 } ? new() { [RewardTag.Default] = parcels } : [];

    /// <summary>All together, in the order of their tags.</summary>
    public List<ParcelInfo> All => [.. Rewards.Values.SelectMany(static parcels => parcels ?? [])];
}
