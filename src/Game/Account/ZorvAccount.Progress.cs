/*
 * Keeps what the player has reached as one object per matter, created with the account and never
 * replaced, so only contents change. SyncProgress spreads a login's answer over these objects, and
 * SyncProgressMissions applies the mission steps that answers bring, then tells the screens.
 * Changes of bond, arena team and cards come in through partial methods. Enter finds the parts by
 * reflection over private instance fields, so an auto-property added here is reset for another
 * account if its type is an IAccountPart; anything else, like ExpiryItems, must be cleared there
 * by name.
 */
namespace Zorv.Accounts;

// What the player has reached: stages, stories, missions, seasons, and what others say to her.
public sealed partial class ZorvAccount
{
    // Stages and stories.

    public CampaignObject CampaignInfo { get; } = new();

    public LimitedStageObject LimitedStageObject { get; } = new();

    public ScenarioHistoryObject ScenarioHistory { get; } = new();

    public OpenConditionListObject OpenCondition { get; } = new();

    public ContentsShortcutObject ContentsShortcut { get; } = new();

    // Missions.

    public MissionObject Mission { get; } = new();

    public EventContentMissionObject EventContentMission { get; } = new();

    public EventContentMiniGameMissionObject EventContentMiniGameMission { get; } = new();

    // Events.

    public EventContents EventContentInfo { get; } = new();

    public EventObject EventInfo { get; } = new();

    public EventContentCollectionObject EventContentCollection { get; } = new();

    public EventContentLocationObject EventContentLocation { get; } = new();

    public EventContentDiceRaceObject EventContentDiceRaceObject { get; } = new();

    public MinigameRhythmObject MinigameRhythmObject { get; } = new();

    public MiniGameShootingObject MiniGameShootingObject { get; } = new();

    public TBGObject TBGObject { get; } = new();

    // Seasons against others.

    public ArenaObject ArenaObject { get; } = new();

    /// <summary>
    /// Initialize doesn't name it, unlike EliminateRaidObject, so at a repeated login the old state
    /// stands until SyncLogin.
    /// </summary>
    public RaidObject RaidObject { get; } = new();

    public EliminateRaidObject EliminateRaidObject { get; } = new();

    /// <summary>Whose lobby was entered last: battles and rankings are about it.</summary>
    public RaidObjectBase PlayingRaidObject => EliminateRaidObject.IsActiveRaid ? EliminateRaidObject : RaidObject;

    public TimeAttackDungeonObject TimeAttackObject { get; } = new();

    public WorldRaidObject WorldRaidObject { get; } = new();

    public ConquestContentObject ConquestContentObject { get; } = new();

    /// <summary>What has expired, until the lobby has told of it.</summary>
    public List<ItemDB>? ExpiryItems { get; set; }

    public AccountBillingInfo AccountBillingInfo { get; } = new();

    // Others.

    public MailBoxObject MailBox { get; } = new();

    public ChirrupInfoComponent ChirrupInfo { get; } = new();

    public FriendInfoObject FriendInfoObject { get; } = new();

    public ClanInfoObject ClanInfoObject { get; } = new();

    /// <summary>The students that others lend.</summary>
    public ClanAssistInventoryObject ClanAssistInventory { get; } = new();

    /// <summary>
    /// Sets both flags from one value, so at most one raid is active. ContentType.EliminateRaid
    /// turns PlayingRaidObject to that raid; any other type clears its flag and leads back to
    /// RaidObject.
    /// </summary>
    public void ActivateRaidObject(ContentType contentType)
    {
        RaidObject.IsActiveRaid = contentType == ContentType.Raid;
        EliminateRaidObject.IsActiveRaid = contentType == ContentType.EliminateRaid;
    }

    /// <summary>Every answer may bring missions that it has moved on.</summary>
    public void SyncProgressMissions(IList<MissionProgressDB>? missionProgressDBs,
        Dictionary<long, List<MissionProgressDB>>? eventMissionProgressDBs, bool showToast)
    {
        var anyChange = missionProgressDBs is { Count: > 0 };
        // A null or empty list leaves Mission untouched and doesn't count as a change.
        if (anyChange)
            Mission.SyncProgressMissions(missionProgressDBs, false, showToast);
        // An event may have missions in both containers, in one or in none. Progress for an event
        // without a container is skipped, as there is nothing to move on.
        foreach (var (eventContentId, progressDBs) in eventMissionProgressDBs ?? [])
            foreach (var missions in new[] { EventContentMission, EventContentMiniGameMission })
                if (missions.HasMissionContainer(eventContentId))
                {
                    missions.SyncProgressDBs(eventContentId, progressDBs, false, showToast);
                    // Counts once a container exists, even if the event's list is empty.
                    anyChange = true;
                }
        // Without this, answers that moved no mission would still make the listeners refresh.
        if (!anyChange)
            return;
        // Sent once, after both kinds of missions are in, so that listeners read the finished
        // state and not one message per event.
        MessagingSystem.Instance.TriggerMessage(new MissionListResponseMessage());
        MessagingSystem.Instance.TriggerMessage(new RedDotChangedMessage());
    }

    partial void RebuildMessages(long characterServerId, int favorRankBefore)
    {
        // The histories are rebuilt before the arrival is handled. The rank passed on is the one
        // before the rise, since the account already holds the new one.
        ChirrupInfo.BuildHistories(characterServerId, false);
        ChirrupInfo.Arrive(characterServerId, ChirrupDBService.OfBond(favorRankBefore));
    }

    /// <summary>
    /// The team is filed under its own EchelonType, so the caller needs to pass no slot.
    /// </summary>
    partial void SyncArenaTeam(EchelonDB team) => ArenaObject.Sync(team.EchelonType, team);

    partial void SyncIdCards(IEnumerable<IdCardBackgroundDB>? cards) => FriendInfoObject.SyncIdCards(cards, false);

    partial void SyncProgress(AccountLoginSyncResponse answer)
    {
        Take(answer.CampaignListResponse, CampaignInfo.Sync);
        Take(answer.ArenaLoginResponse, ArenaObject.Sync);
        Take(answer.RaidLoginResponse, raid =>
        {
            RaidObject.SyncLogin(raid);
            // Runs for the raid's own section only, so the other raid's reward flag isn't touched
            // here.
            DropUnless(raid, ServerNotificationFlag.CanReceiveRaidReward);
        });
        Take(answer.EliminateRaidLoginResponse, raid =>
        {
            EliminateRaidObject.SyncLogin(raid);
            DropUnless(raid, ServerNotificationFlag.CanReceiveEliminateRaidReward);
        });
        Take(answer.ClanLoginResponse, clan => ClanInfoObject.ClanInfoSync(clan.AccountClanDB, clan.AccountClanMemberDB));
        Take(answer.ChirrupOutlineResponse,
            messages => ChirrupInfo.SyncChirrupOutlines(messages.FavorScheduleRecords, messages.ChirrupOutLineDBs));
        Take(answer.ScenarioListResponse, stories => ScenarioHistory.Sync(stories.ScenarioHistoryDBs, stories.ScenarioGroupHistoryDBs));
        Take(answer.TimeAttackDungeonLoginResponse, dungeon => TimeAttackObject.Sync(dungeon.PreviousRoomDB, true));
        Take(answer.EventContentPermanentListResponse, EventContentInfo.SyncPermanent);
    }

    /// <summary>A season's own answer knows best whether a reward still waits.</summary>
    private static void DropUnless(ResponsePacket answer, ServerNotificationFlag reward)
    {
        // Only ever clears, and only the given bit: with both raid rewards flagged and an answer
        // lacking CanReceiveRaidReward, CanReceiveEliminateRaidReward stays set. An answer that
        // has the flag changes nothing.
        if (!answer.ServerNotification.HasFlag(reward))
            SessionTask.NotificationFlag &= ~reward;
    }
}
