/*
 * Plays the campaign's strategy maps from entry to end by requests, once losing and once winning
 * each. Ready prepares the account, Begin clears the way to a stage and enters, deploys and
 * confirms it, and GuestWalk then chooses the moves and tells the fights. After each answer the
 * walk calls Answered, where Compare holds the client's save against the server's. The two smaller
 * tests begin the same way but change the server's save by hand to get the situation they need.
 */
using System.Globalization;
using Zorv.ContentBuilder;

namespace Zorv.LocalServer.Tests;

/// <summary>Strategy maps, played by calls alone.</summary>
public sealed class MapTests : IDisposable
{
    private const long First = 1011105;

    /// <summary>The campaign's maps, from the files that describe its regions: tests are listed before there are tables.</summary>
    public static TheoryData<long> Maps { get; } = [.. Directory.GetFiles(Path.Combine(Sources.Content, "world", "regions"))
        .Append(Path.Combine(Sources.Content, "world", "campaign.txt")).SelectMany(File.ReadLines)
        .Where(static line => line.StartsWith("| 101", StringComparison.Ordinal) && line.Contains("| CampaignMainStage |"))
        .Select(static line => long.Parse(line.Split('|')[1], CultureInfo.InvariantCulture)).Order()];

    /// <summary>
    /// xUnit makes a new instance for each test case, so each map starts with an account of its
    /// own.
    /// </summary>
    private readonly Guest guest = Ready();

    /// <summary>Everything is open, and a second team stands ready.</summary>
    internal static Guest Ready()
    {
        var guest = new Guest();
        guest.Do(static call =>
        {
            call.Ledger.Change(call.Ledger.Account).Level = 30;
            // Marks the stages as cleared, except deprecated ones and the strategy maps
            // themselves. Begin adds those, because the map about to be played must stay uncleared
            // for its first rewards.
            foreach (var stage in DataManager.Need<CampaignData>().GetAllStage())
                if (DataManager.Need<CampaignData>().GetStageInfo(stage.Id) is
                    {
                        IsDeprecated: false,
                        ContentType: not ContentType.CampaignMainStage
                    } known)
                    call.Change(Books.Stages).Histories.Add(new()
                    {
                        StageUniqueId = known.UniqueId,
                        ChapterUniqueId = known.ChapterUniqueId,
                        ClearTurnRecord = 1,
                        FirstClearRewardReceive = call.Now
                    });
            // Gives enough further students to fill a second team from those that are not in the
            // first.
            call.Ledger.Give(new long[] { 10005, 10006, 10007, 10008, 10009, 10010 }.Select(static id =>
                new ParcelInfo(ParcelType.Character, id, 1)));
        });
        var teams = guest.Ask<EchelonListResponse>(new EchelonListRequest()).EchelonDBs!;
        // A student who already stands in an Adventure team is not used again.
        var taken = teams.Where(static team => team.EchelonType == EchelonType.Adventure).SelectMany(static team =>
            team.AllCharacterServerIds).ToHashSet();
        var second = new EchelonDB { EchelonType = EchelonType.Adventure, EchelonNumber = 2 };
        // The filter below reads CharacterData outside guest.Do, so the tables must be in use
        // here.
        using var tables = guest.Server.Tables.Use();
        // Takes at most four, and only students of the main squad, since they go into main slots.
        second.MainSlotServerIds.AddRange(guest.Students.Where(student => !taken.Contains(student.ServerId)
            && DataManager.Need<CharacterData>().GetCharacterData(student.UniqueId).SquadType == SquadType.Main).Take(4)
            .Select(static student => student.ServerId));
        guest.Ask<EchelonSaveResponse>(new EchelonSaveRequest { EchelonDB = second });
        return guest;
    }

    public void Dispose() => guest.Dispose();

    private long Points => guest.Purse.CurrencyDict[CurrencyTypes.ActionPoint];

    private GuestWalk Begin(long stage, bool isHard = false)
    {
        // Each map waits for the one before it.
        guest.Do(call =>
        {
            // Skips the stage itself and whatever is already cleared, so a second Begin on the
            // same account adds no duplicates.
            foreach (var id in Maps)
                if (id != stage && !call.Read(Books.Stages).Histories.Exists(known => known.StageUniqueId == id))
                    call.Change(Books.Stages).Histories.Add(new()
                    {
                        StageUniqueId = id,
                        ClearTurnRecord = 1,
                        FirstClearRewardReceive = call.Now
                    });
        });
        var walk = new GuestWalk(guest, stage);
        // The team numbers are those of the Adventure teams: 1 is the account's own, 2 the one
        // saved in Ready. The second goes along only where the stage admits more than one.
        walk.Enter().Deploy(walk.Stage.MaxEchelonCount > 1 ? [1, 2] : [1]).Confirm();
        return walk;
    }

    /// <summary>The day's heals are counted beside what its lobby asks for.</summary>
    [Fact]
    public void A_heal_leaves_the_small_events_open()
    {
        Begin(First);
        var team = 0L;
        var student = 0L;
        // Sets a student's health to 1 directly in the server's save, so that there is something
        // to heal without a fight.
        guest.Do(call =>
        {
            var (number, unit) = ((CampaignMainStageSaveDB)call.Change(Books.Stages).Entered!).EchelonInfos.First();
            team = number;
            student = unit.HpInfos!.Keys.First();
            unit.HpInfos[student] = 1;
        });
        guest.Ask<CampaignHealResponse>(new CampaignHealRequest { CampaignStageUniqueId = First, EchelonIndex = team, CharacterServerId = student });
        Assert.DoesNotContain(guest.Ask<ResetableContentGetResponse>(new ResetableContentGetRequest()).ResetableContentValueDBs!,
            static counter => counter.ResetableContentId.Type == ResetContentType.StarategyMapHeal);
    }

    /// <summary>Of what the client shows, nothing may differ from what the server goes on with.</summary>
    private void Compare(MapWalk walk)
    {
        // Compares only in the player's phase and only while the walk has no end.
        if (walk.End != null || walk.State != CampaignState.PlayerPhase)
            return;
        CampaignMainStageSaveDB truth = null!;
        guest.Do(call => truth = (CampaignMainStageSaveDB)call.Read(Books.Stages).Entered!);
        Assert.Equal(Told(truth), Told(walk.Save));

        // Turns a save into lines of text, so that a failure shows what differs. Units and objects
        // are sorted by EntityId, so their order in the save doesn't matter; tile states are not
        // sorted, so theirs does. Enemies are told with 0 actions, which leaves their count out of
        // the comparison.
        static string Told(CampaignMainStageSaveDB save) => string.Join('\n',
            save.EchelonInfos.Values.Concat(save.EnemyInfos.Values).OrderBy(static unit => unit.EntityId).Select(static unit =>
                $"{unit.EntityId} {unit.Id} at {unit.Location} {(unit.IsPlayer ? unit.ActionCount : 0)} "
                + $"{string.Join(' ', unit.HpInfos ?? [])} {string.Join(' ', unit.BuffInfos ?? [])}")
                .Concat(save.StrategyObjects.Values.OrderBy(static thing => thing.EntityId).Select(static thing =>
                    $"{thing.EntityId} {thing.Location} {thing.Activated}"))
                .Concat(save.TileMapStates.Select(static tile =>
                    $"{tile.Key} {tile.Value.IsHide} {tile.Value.IsFog} {tile.Value.CanNotMove}"))
                .Append($"{save.CampaignState} {save.CurrentTurn}"));
    }

    [Theory]
    [MemberData(nameof(Maps))]
    public void Every_map_is_won_and_lost_and_the_client_sees_what_the_server_knows(long stage)
    {
        using var tables = guest.Server.Tables.Use();
        var lost = Begin(stage);
        // Read after Begin, when the entry is already paid, so a defeat must raise it by exactly
        // the refund.
        var points = Points;
        lost.Wins = static () => false;
        lost.Answered = () => Compare(lost);
        Assert.Equal((long)CampaignEndBattle.Lose, lost.Play().Parameter);
        Assert.Equal(points + CurrencyService.CalcRefundAmount(lost.Stage.StageEnterCostAmount), Points);

        // Read after the defeat and before the second entry, so that only the victory's gems are
        // counted.
        var gems = guest.Purse.CurrencyDict[CurrencyTypes.GemBonus];
        // The same account plays the map again; the defeat must not have used up its first clear.
        var walk = Begin(stage);
        walk.Answered = () => Compare(walk);
        var end = walk.Play();
        Assert.Equal((long)CampaignEndBattle.Win, end.Parameter);
        var reward = end.StageRewardInfo!;
        Assert.True(reward.CampaignStageHistoryDB!.Star1Flag && walk.Fights > 0);
        // Adds up the parcels with the key Currency and 3 from the first clear, the three stars
        // and the objects found on the map. The purse must have grown by just that sum, so a
        // reward that is told but not paid, or paid twice, fails.
        Assert.Equal(gems + reward.FirstClearReward!.Concat(reward.ThreeStarReward!)
            .Concat(reward.StrategyObjectRewards!.Values.SelectMany(static box => box))
            .Where(static parcel => parcel.Key == new ParcelKeyPair(ParcelType.Currency, 3)).Sum(static parcel => parcel.Amount),
            guest.Purse.CurrencyDict[CurrencyTypes.GemBonus]);
        // The map is over.
        Assert.Equal(WebAPIErrorCode.CampaignStageInvalidSaveData, guest.Refusal(new CampaignEndTurnRequest { StageUniqueId = stage }));
    }

    /// <summary>Such a fight has nothing to show, and what was found is told beside the map.</summary>
    [Fact]
    public void What_an_enemy_stood_on_is_gone_after_the_fight_for_it()
    {
        var walk = Begin(1015105);
        guest.Do(static call =>
        {
            var save = (CampaignMainStageSaveDB)call.Change(Books.Stages).Entered!;
            // TryInitExcel must come first, because the condition after it reads
            // CampaignStrategyExcel.
            var box = save.StrategyObjects.Values.First(static thing => thing.TryInitExcel() && thing.CampaignStrategyExcel.Disposable);
            // Puts team 1 and enemy 10002 on the tile of the same object, so that a fight is due
            // there.
            save.EchelonInfos[1].Location = box.Location;
            save.EnemyInfos[10002].Location = box.Location;
        });
        // Set only now, because until the next answer the walk still holds the save from before
        // the change.
        walk.Answered = () => Compare(walk);
        // Confirming again brings the changed save to the walk; only then can Fight find the two
        // on one tile.
        walk.Confirm().Fight();
        // One fight and no end of the map. That the object is gone on both sides is checked by
        // Compare, which lists each object that is left.
        Assert.Equal((1, null), (walk.Fights, walk.End));
    }
}
