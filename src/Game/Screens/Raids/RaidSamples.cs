/*
 * Puts made-up raid data into the shared account so that raid screens can be drawn without a
 * server. Fill and FillEliminate each prepare one kind of raid: they fill the sample account,
 * activate the raid, build a lobby and pass it through the same sync calls that take a server's
 * answer. The private Fill sets what both lobbies have in common. Room and Team build single
 * records and leave the account as it is.
 */
namespace Zorv.Screens;

/// <summary>A season under way, for pictures of the raids' screens.</summary>
internal static class RaidSamples
{
    /// <summary>Somebody has fought here; the next one is open.</summary>
    public static long OpenStage => Stages()[0].Id;

    public static long OpenEliminateStage => DataManager.Need<RaidData>()
        .GetStageList(ContentType.EliminateRaid, Season(ContentType.EliminateRaid).OpenRaidBossGroup[0])[0].Id;

    /// <summary>
    /// Stages, dates and boss groups all come from here, so the data must hold a season for the
    /// present time.
    /// </summary>
    private static RaidSeasonInfo Season(ContentType content) =>
        DataManager.Need<RaidData>().GetCurrentSeasonInfo(content, ServerClock.Now).Season!;

    private static List<RaidStageInfo> Stages() =>
        DataManager.Need<RaidData>().GetStageList(ContentType.Raid, Season(ContentType.Raid).OpenRaidBossGroup[0]);

    public static void Fill(bool hasRoom = false, RaidSeasonType type = RaidSeasonType.Open)
    {
        // Has to run first, since the lines below write into the currency cache and use its first
        // student.
        SampleAccount.Fill();
        var account = ZorvAccount.Instance;
        account.CurrencyInfo.DBCache!.CurrencyDict[CurrencyTypes.RaidTicket] = 4;
        account.AccountInfo.RepresentCharacterServerId = (int)SampleAccount.FirstStudent;
        account.ActivateRaidObject(ContentType.Raid);
        var lobby = new SingleRaidLobbyInfoDB { PlayingRaidDB = hasRoom ? Room(ContentType.Raid, OpenStage) : null };
        // The lobby is completed before SyncLobby receives it, and SyncVictory below takes its
        // best score, 872,000, from it.
        Fill(lobby, ContentType.Raid, type);
        account.RaidObject.SyncLobby(new RaidLobbyResponse { SeasonType = type, RaidLobbyInfoDB = lobby });
        account.RaidObject.SyncVictory(lobby.BestRankingPoint, 460_000);
        account.RaidObject.ForgetResultPopup();
    }

    public static void FillEliminate(bool hasRoom = false)
    {
        SampleAccount.Fill();
        var account = ZorvAccount.Instance;
        foreach (var ticket in new[] { CurrencyTypes.EliminateTicketA, CurrencyTypes.EliminateTicketB, CurrencyTypes.EliminateTicketC })
            account.CurrencyInfo.DBCache!.CurrencyDict[ticket] = 1;
        account.ActivateRaidObject(ContentType.EliminateRaid);
        // At least two open boss groups are needed, as the first two are given scores.
        var groups = Season(ContentType.EliminateRaid).OpenRaidBossGroup;
        var lobby = new EliminateRaidLobbyInfoDB { BestRankingPointPerBossGroup = new() { [groups[0]] = 434_000, [groups[1]] = 871_000 } };
        if (hasRoom)
            lobby.PlayingRaidDB = Room(ContentType.EliminateRaid, OpenEliminateStage);
        Fill(lobby, ContentType.EliminateRaid, RaidSeasonType.Open);
        account.EliminateRaidObject.SyncLobby(new EliminateRaidLobbyResponse { SeasonType = RaidSeasonType.Open, RaidLobbyInfoDB = lobby });
        account.EliminateRaidObject.SyncVictory(434_000, 434_000, groups[0]);
        account.EliminateRaidObject.ForgetResultPopup();
    }

    /// <summary>The season's dates are moved to today.</summary>
    private static void Fill(RaidLobbyInfoDB lobby, ContentType content, RaidSeasonType type)
    {
        var season = Season(content);
        // An open season ends three days from today at 04:00 and so began four days ago. Any other
        // type ended yesterday at 04:00, with its settlement running until tomorrow.
        var end = ServerClock.Now.Date.AddDays(type == RaidSeasonType.Open ? 3 : -1).AddHours(4);
        lobby.SeasonId = season.Id;
        lobby.Tier = 2;
        lobby.Ranking = 64;
        lobby.BestRankingPoint = 872_000;
        lobby.TotalRankingPoint = 3_910_000;
        lobby.ReceiveRewardIds = [1, 2];
        lobby.ParticipateCharacterServerIds = [1, 2, 3, 4];
        // A boss group may be listed more than once, and ToDictionary throws on a repeated key.
        lobby.PlayableHighestDifficulty = season.OpenRaidBossGroup.Distinct().ToDictionary(static group => group, static _ => Difficulty.Hard);
        lobby.SweepPointByRaidUniqueId = content == ContentType.Raid ? new() { [Stages()[0].Id] = 460_000 } : [];
        lobby.SeasonStartDate = end.AddDays(-7);
        lobby.SeasonEndDate = end;
        lobby.SettlementEndDate = end.AddDays(2);
        lobby.NextSeasonId = season.Id + 1;
        lobby.NextSeasonStartDate = end.AddDays(10);
    }

    /// <summary>
    /// The boss is left with two fifths of its hit points, for example 400,000 of 1,000,000, and
    /// the room closes 41 minutes from now.
    /// </summary>
    public static RaidDB Room(ContentType content, long stage)
    {
        var raids = DataManager.Need<RaidData>();
        var now = ServerClock.Now;
        return new()
        {
            ContentType = content,
            ServerId = 1,
            UniqueId = stage,
            Begin = now,
            End = now.AddMinutes(41),
            RaidBossDBs = [new() { BossCurrentHP = raids.GetRaidStageMaxHitPoint(content, stage) * 2 / 5 }],
        };
    }

    /// <summary>
    /// The attempt shifts the choice of main students, so that teams differ: attempt 1 takes places
    /// 1 to 4 of the list, attempt 2 places 2 to 5. Supporters are places 8 and 9 in both. A short
    /// list gives a smaller team.
    /// </summary>
    public static RaidTeamSettingDB Team(int attempt)
    {
        long[] students = [.. DataManager.Need<CharacterData>().GetCharacterIdsByStudentAndReleaseFilter()];
        return new()
        {
            TryNumber = attempt,
            MainCharacterDBs = [.. students.Skip(attempt).Take(4).Select(Member)],
            SupportCharacterDBs = [.. students.Skip(8).Take(2).Select(Member)],
        };

        // Select passes the position as the slot. The four main students get levels 24 to 21, the
        // first with a weapon and the last as an assist; the two supporters begin again at slot 0,
        // so neither is an assist.
        static RaidCharacterDB Member(long student, int slot) =>
            new() { UniqueId = student, StarGrade = 4, Level = 24 - slot, SlotIndex = slot, IsAssist = slot == 3, HasWeapon = slot == 0 };
    }
}
