using Zorv.Engine.Testing;
using Zorv.LocalServer.Tests;
using World = Zorv.Engine.Testing.World;

namespace Zorv.Roads.Tests;

/// <summary>
/// What the client knows at a road's end is what it is told at the next login: no answer forgot a change, and no screen made one up.
/// </summary>
[Collection(World.Collection)]
public sealed class NextLogin
{
    /// <summary>What is only worked out or asked for when a screen needs it, and what the player has seen there.</summary>
    private static readonly string[] MayDiffer =
    [
        "Mission.listedAt", "CampaignInfo.countedAt", "syncedAt", "askedAt", "Mission.isMissionToastReady", "MissionContentList[0].db.StartTime", ".character.",
        "Attendance.offeredAt", "FriendInfoObject.IdCardBackgroundDBs", "FriendInfoObject.ReceivedFriendRequest", "MailBox.",
        "EchelonInfo.PresetGroupDBs", ".CurrentMissionContent", ".description", ".skillLevels[", ".skillIngredients[",
        "ScenarioHistory.LastSelectedVolumeId", "OpenCondition.NeedToCheck", "TimeAttackObject.", "lapsedSecondWhenSync", ".BirthDay",
        "CumulativeTimeRewardInfo.Contents[0].syncTime", "AcademyInfo.locations[", "AcademyInfo.availableLocations[",
        "AcademyInfo.studentsWhenChecked", "ChirrupInfo.chirrupChoices[", "CafeInfo.Presets[", ".GameLoginDate",
        // Asked anew at each opening: the students lent and those to borrow, an event's stages, its box, its die and its land, the raid, the chat.
        "ClanInfoObject.MyClanAssistSlotDBs[", "ClanAssistInventory.assistList[", "ClanAssistInventory.AssistRentHistoryDBs[",
        "EventContentInfo.contentDict[", "EventContentInfo.boxGachaProgresses[", "EventContentDiceRaceObject.EventContentDiceRace.",
        "ConquestContentObject.",
        "RaidObject.RaidLobbyInfo.", "ClanInfoObject.chatConfig.", "TBGObject.SaveDB.",
        // The last map, and the last battle of the raid and of the arena, stay for the screens of their results; the next one replaces them.
        "CampaignInfo.MainStageSaveData.", "CampaignInfo.RetreatRewardParcels[", "RaidObject.IsActiveRaid",
        "RaidObject.RaidEndBattleResponse.", "RaidObject.raidRetryInfo.", "WorldRaidObject.worldRaidRetryInfo.",
        "ArenaObject.ParcelResult.", "ArenaObject.PrevRank", "ArenaObject.PrevAllTimeRecord", "ArenaObject.PrevSeasonRecord",
        // Told when the arena is entered; only the teams are known before.
        "ArenaObject.OffenseUserDB.AccountServerId", "ArenaObject.OffenseUserDB.Level", "ArenaObject.OffenseUserDB.NickName",
        "ArenaObject.OffenseUserDB.Rank", "ArenaObject.OffenseUserDB.RepresentCharacterUniqueId",
        "ArenaObject.DefenseUserDB.AccountServerId", "ArenaObject.DefenseUserDB.Level", "ArenaObject.DefenseUserDB.NickName",
        "ArenaObject.DefenseUserDB.Rank", "ArenaObject.DefenseUserDB.RepresentCharacterUniqueId",
        "ArenaObject.DefenseUserDB.TeamSettingDB.MapId", "ArenaObject.OpponentRefresher.", "ArenaObject.LastHistoryRequestTime",
    ];

    /// <summary>On the way: what the next screen asks for or shows, and what an open one has worked out or tells at its end.</summary>
    private static readonly string[] MayDifferBetweenDeeds =
    [
        "EchelonInfo.container[Arena", "ArenaObject.OffenseUserDB.TeamSettingDB.", "ArenaObject.DefenseUserDB.TeamSettingDB.",
        "ArenaObject.AllTimeRewards.", "ArenaObject.SeasonRewards.", "EventContentCollection.addedCollectionListDict[",
        "ClanInfoObject.MyClanManagerCount", "ClanInfoObject.joining.", "].IsRead",
    ];

    [Theory]
    [MemberData(nameof(Road.Ours), MemberType = typeof(Road))]
    public void Finds_all_that_a_road_has_changed(string name)
    {
        var played = Ending.Of(name);
        var differences = Differences(played.Folder, played.Known);
        Assert.True(differences == "", differences);
    }

    internal static string Differences(string past, Dictionary<string, string> known, params string[] mayDiffer)
    {
        var trouble = new Trouble(null, default);
        // Every server calls its first account 1: what other roads have left in the client would pass for this one's.
        ZorvAccount.Instance.Enter(0);
        using var again = new Device(trouble, past);
        var player = new Player(again, trouble);
        // A login tells nothing of the bosses that the whole city fights: their lobby asks for them.
        Step[] toBosses = known.Keys.Any(static what => what.StartsWith("WorldRaidObject.BossListInfoDB[", StringComparison.Ordinal))
            ? [new("open", nameof(UIWorldRaidLobby), "", ""), new("see", nameof(UIWorldRaidLobby), "", "")] : [];
        var fault = player.Walk([.. TroubleWalk.Entry, .. toBosses]);
        // Whatever opens there by itself may stay.
        for (var rests = 0; rests < 5 && UIManager.Instance.FadeInOutTween.SceneObject.ActiveInHierarchy; rests++)
            player.Rest();
        player.Rest();
        // The shooter's lobby asks for the day's runs: it must be told there what the player had known.
        if (known.FirstOrDefault(static line => line.Key.StartsWith("MiniGameShootingObject.", StringComparison.Ordinal)
            && line.Key.EndsWith(".EventContentId", StringComparison.Ordinal)).Value is string season)
        {
            NetworkTaskManager.Send(new MiniGameShootingLobbyNetworkTask { EventContentId = long.Parse(season, null) });
            player.Rest();
        }
        return fault ?? string.Join('\n', SecondLook.Compare(known, SecondLook.Read(ZorvAccount.Instance))
            .Where(line => !MayDiffer.Concat(mayDiffer).Any(line.Contains)).Take(40));
    }

    /// <summary>`./test --trouble Look [ROAD]`: after each deed another client logs in.</summary>
    [Fact(Explicit = true)]
    public void Finds_all_that_each_deed_has_changed()
    {
        if (TroubleShare.Named is not ("" or "Look"))
            return;
        var share = new TroubleShare();
        foreach (var name in Road.Names.Where((name, index) => TroubleShare.Only == "" ? share.Holds(index) : name == TroubleShare.Only))
        {
            var (past, moments) = Moments(Road.Load(name));
            foreach (var (deed, known, accounts) in moments)
            {
                Directory.Delete(Path.Combine(past, "server"), recursive: true);
                Directory.Move(accounts, Path.Combine(past, "server"));
                var differences = Differences(past, known, MayDifferBetweenDeeds);
                share.Tell($"Look {name} after '{deed}'", differences == "" ? null : "  " + differences.Replace("\n", "\n  ", StringComparison.Ordinal));
            }
        }
        share.End();
    }

    /// <summary>
    /// From the first lobby on: what the client knew after each deed, and what the server did. The rest of the device is the same all the
    /// way.
    /// </summary>
    private static (string Past, List<(Step Deed, Dictionary<string, string> Known, string Accounts)> Moments) Moments(Road road)
    {
        var moments = new List<(Step, Dictionary<string, string>, string)>();
        var trouble = new Trouble(null, default);
        var device = Ending.Before(road, trouble);
        var fault = TroubleWalk.Walk(device, trouble, road, deed =>
        {
            // Behind the day's stamps the lobby hasn't asked for the day's news yet; a story that isn't over is told again, and of a map that
            // isn't the next login asks whether it goes on.
            if (TroubleWalk.Entry.Contains(deed) || !UIManager.Instance.IsLoaded<UILobby>() || UIManager.Instance.IsOpened<UIAttendance>()
                || UIManager.Instance.IsOpened<UIScenarioNew>() || UIManager.Instance.IsOpened<UICampaign>())
                return;
            var accounts = Directory.CreateTempSubdirectory("zorv-look-").FullName;
            DeviceFiles.Copy(Path.Combine(device.Folder, "server"), accounts);
            moments.Add((deed, SecondLook.Read(ZorvAccount.Instance), accounts));
        });
        var past = device.Leave();
        Assert.True(fault == null, fault);
        return (past, moments);
    }
}
