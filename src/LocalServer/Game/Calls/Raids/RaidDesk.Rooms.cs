/*
 * Takes an account through one raid room: Create checks and pays for it, Enter begins a further
 * battle, End books the outcome, and GiveUp or CloseOldRoom settles a room whose boss still
 * stands. The Room, Battle, Tries, Milliseconds and Borrowed of the call's RaidBook belong
 * together and last over several calls. Create or Enter must set IsFighting before End accepts a
 * result. End and Settle call Enlist first and Leave last, since Enlist copies the tries that
 * Leave drops. Sweep needs no room and repeats an earlier win for tickets.
 */
namespace Zorv.LocalServer;

/// <summary>
/// A ticket opens a room for one boss. He keeps his wounds from battle to battle, and no student fights there twice. The room ends with
/// his fall, when it is given up, or with its time.
/// </summary>
internal sealed partial class RaidDesk
{
    private RaidStageInfo Stage(long id) => raids.TryGetStage(content, id, out var stage) ? stage
        : throw new GameError(WebAPIErrorCode.RaidExcelDataNotFound, $"There is no boss {id}.");

    /// <summary>
    /// An account without an entry has used nobody, so callers get an empty list and never null.
    /// </summary>
    private List<long> UsedIn(RaidDB room) => room.ParticipateCharacterServerIds?.GetValueOrDefault(call.Account) ?? [];

    private RaidDB OpenRoom(long id)
    {
        // A room without its battle counts as missing, since Create makes both together and Leave
        // drops both together.
        if (Book.Room is not RaidDB room || room.ServerId != id || Book.Battle == null)
            throw new GameError(WebAPIErrorCode.RaidBattleNotFound, $"There is no room {id}.");
        // A room that ends exactly now is already over. CloseOldRoom draws the line at the same
        // moment, so a room is either playable or ready to be settled.
        return room.End > call.Now ? room : throw new GameError(WebAPIErrorCode.RaidRoomIsAlreadyClose, $"The time of room {id} is over.");
    }

    public TAnswer Create<TAnswer>(AnyRaidCreateBattleRequest request) where TAnswer : AnyRaidRoomResponse, new()
    {
        // OpenSeason throws unless the season is open, so nothing is paid or changed outside of
        // it.
        var (season, stage) = (OpenSeason, Stage(request.RaidUniqueId));
        var lockedBy = content == ContentType.Raid ? OpenConditionContent.Raid : OpenConditionContent.EliminateRaid;
        if (!season.OpenRaidBossGroup.Contains(stage.RaidBossGroup) || !stage.IsOpen || stage.Difficulty > HighestOpen(stage.RaidBossGroup)
            || !ListCalls.IsOpen(call, lockedBy))
            throw new GameError(WebAPIErrorCode.RaidRoomCanNotCreate, $"The boss {stage.Id} can't be fought now.");
        // A room that has run out is settled here, so one that is left after this is still running
        // and blocks the new one.
        CloseOldRoom();
        if (Book.Room != null)
            throw new GameError(WebAPIErrorCode.RaidRoomCanNotCreate, "Another room is open.");
        // The ticket is paid only after the checks above have passed, and practice costs none.
        if (!request.IsPractice)
            call.Ledger.Pay(stage.GetEnterCost());
        var book = Changed;
        var account = call.Ledger.Account;
        var owner = new RaidMemberDescription(call.Account, call.Ledger.Representative, account.Nickname ?? "");
        // The room doesn't outlive its season: with a life time of 3600 seconds and a season that
        // ends in 600, End is 600 seconds from now.
        var end = call.Now.AddSeconds(stage.RaidRoomLifeTime);
        book.Room = new()
        {
            Owner = owner,
            ContentType = content,
            ServerId = call.NextNumber(),
            UniqueId = stage.Id,
            SeasonId = season.Id,
            Begin = call.Now,
            End = end < season.SeasonEnd ? end : season.SeasonEnd,
            PlayerCount = 1,
            Tags = [],
            RaidState = RaidStatus.Playing,
            IsPractice = request.IsPractice,
            RaidBossDBs = [.. Enumerable.Range(0, stage.BossCharacterIds.Length).Select(index => NewBoss(stage, index))],
            ParticipateCharacterServerIds = new() { [call.Account] = [] },
            IsEnterRoom = true,
            AccountLevelWhenCreateDB = account.Level,
        };
        // The first battle meets boss 0 with the health that NewBoss gave him, so a stage needs at
        // least one boss character.
        book.Battle = new(content, stage.Id, book.Room.RaidBossDBs[0], owner.Clone())
        {
            CurrentBossAIPhase = RaidWounds.FirstPhase(stage.UseBossAIPhaseSync)
        };
        book.Tries = [];
        // Leave doesn't reset the time, so a new room must, or the battles of the last one would
        // lower its points.
        book.Milliseconds = 0;
        return Begin<TAnswer>(request.AssistUseInfo);
    }

    /// <summary>
    /// No boss starts below 1 health, even if his data gives 0 or less.
    /// </summary>
    private RaidBossDB NewBoss(RaidStageInfo stage, int index) => new()
    {
        ContentType = content,
        BossIndex = index,
        BossCurrentHP = Math.Max(1, raids.GetRaidBossMaxHP(content, stage.Id, index)),
    };

    public TAnswer Enter<TAnswer>(AnyRaidEnterBattleRequest request) where TAnswer : AnyRaidRoomResponse, new()
    {
        // Called for its checks alone; Begin takes the room from the book itself.
        OpenRoom(request.RaidServerId);
        return Begin<TAnswer>(request.AssistUseInfo);
    }

    /// <summary>A battle that is begun anew doesn't pay again for the student that it borrows.</summary>
    private TAnswer Begin<TAnswer>(ClanAssistUseInfo? wanted) where TAnswer : AnyRaidRoomResponse, new()
    {
        var book = Changed;
        // Only a battle that was begun and not ended has a student to carry over. If the same one
        // is wanted again, she is kept and Rent is skipped; another one is rented, and without a
        // wish the place is cleared.
        var before = book.IsFighting ? book.Borrowed : null;
        // ClanAssistUsed is set by Remember when a battle ends, so until then a battle may be
        // begun again with a borrowed student.
        if (wanted != null && book.Room!.ClanAssistUsed)
            throw new GameError(WebAPIErrorCode.ClanAssistAlreadyUsedInRaidRoom, "One student a room may be borrowed.");
        book.IsFighting = true;
        book.IsBorrowedForSupport = wanted?.EchelonSlotType == 1;
        book.Borrowed = wanted == null ? null
            : before?.AssistCharacterServerId == wanted.CharacterDBId ? before
            : AssistCalls.Rent(call, wanted, EchelonType.Raid);
        call.Ledger.TellPurse();
        return new() { RaidDB = book.Room, RaidBattleDB = book.Battle, AssistCharacterDB = book.Borrowed };
    }

    /// <summary>A battle brings nothing but wounds while the boss stands.</summary>
    public TAnswer End<TAnswer>(AnyRaidEndBattleRequest request) where TAnswer : AnyRaidEndBattleResponse, new()
    {
        var room = OpenRoom(request.RaidServerId);
        var (book, stage, summary) = (Changed, Stage(room.UniqueId), request.Summary);
        // IsFighting lets one result through for each beginning. A second End for the same battle
        // stops here until Enter is called.
        if (!book.IsFighting || summary?.RaidSummary is not RaidSummary raid || summary.StageId != stage.Id)
            throw new GameError(WebAPIErrorCode.RaidBattleNotFound, "No such battle was entered.");
        var team = StageBattles.Team(call, raids.GetEchelonType(content, room.SeasonId, stage.RaidBossGroup), request.EchelonId);
        var used = UsedIn(room);
        if (team.AllCharacterWithoutTSSServerIds.Exists(used.Contains))
            throw new GameError(WebAPIErrorCode.RaidAlreadyParticipateCharacters, "Somebody of that team has fought there already.");
        // The summary is checked against these ids, so a student borrowed for the main team is
        // added, while one borrowed for support is left out. This must come before Remember, which
        // clears Borrowed.
        List<long> sent = [.. team.BattleCharacterServerIds];
        if (book is { Borrowed: AssistCharacterDB guest, IsBorrowedForSupport: false })
            sent.Add(guest.AssistCharacterServerId);
        StageBattles.Check(summary, stage.BattleDuration, [sent], WebAPIErrorCode.RaidBattleNotFound);
        // The book's fields are written only from here on, so a result that was refused above
        // leaves the battle open.
        book.IsFighting = false;
        room.ParticipateCharacterServerIds = new() { [call.Account] = [.. used, .. team.AllCharacterWithoutTSSServerIds] };
        // Time adds up over all battles of the room. The clamp keeps each one between 0 and the
        // stage's duration, so a negative time can't win points back.
        book.Milliseconds += Math.Clamp((long)summary.EndTime.TotalMilliseconds, 0, stage.BattleDuration);
        // Remember runs before Add, because it numbers the new try by those already in the list.
        book.Tries.Add(Remember(team, book));
        // Wound writes the new health into the room, so it must run before SessionHitPoint is read
        // below.
        var damage = Wound(room, book.Battle!, stage, raid.RaidBossResults);
        // Practice is free, and missions pay.
        if (!room.IsPractice)
            Count(stage, damage, summary);
        if (room.SessionHitPoint > 0)
            return new() { BestRankingPoint = BestOf(room.SeasonId, stage) };
        // Practice tells what the fight would have been worth.
        var forTime = PointsForTime(stage, book.Milliseconds);
        var points = stage.DefaultClearScore + stage.HPPercentScore + forTime;
        if (!room.IsPractice)
        {
            StageBattles.CountVictory(call, summary);
            Enlist(room, stage, points);
            var page = ChangePage(room.SeasonId);
            // Kept by stage and season; Sweep pays this number for each run.
            page.Won[stage.Id] = Math.Max(page.Won.GetValueOrDefault(stage.Id), points);
            // Kept by boss group for all seasons, and it only goes up. HighestOpen reads it to
            // open the next difficulty.
            if (!book.Won.TryGetValue(stage.RaidBossGroup, out var highest) || highest < stage.Difficulty)
                book.Won[stage.RaidBossGroup] = stage.Difficulty;
            call.Ledger.Give(stage.ClearStageReward);
            // Comes after Enlist, so that the new total can reach another reward.
            TellRewards();
        }
        Leave();
        return new()
        {
            RankingPoint = points,
            BestRankingPoint = BestOf(room.SeasonId, stage),
            ClearTimePoint = forTime,
            HPPercentScorePoint = stage.HPPercentScore,
            DefaultClearPoint = stage.DefaultClearScore,
        };
    }

    private long BestOf(long season, RaidStageInfo stage) => PageOf(season).Best.GetValueOrDefault(stage.RaidBossGroup);

    /// <summary>
    /// The time of all battles eats up what the maximum leaves above the two fixed parts, but never
    /// more than that. With a maximum of 1000, fixed parts of 300 and 200, and 2 points lost a
    /// second, 90500 milliseconds cost 181 and leave 319.
    /// </summary>
    private static long PointsForTime(RaidStageInfo stage, long milliseconds) => Math.Max(0,
        stage.MaximumScore - stage.DefaultClearScore - stage.HPPercentScore - stage.PerSecondMinusScore * milliseconds / 1000);

    private long Wound(RaidDB room, RaidBattleDB battle, RaidStageInfo stage, RaidBossResultCollection told)
    {
        var bosses = room.RaidBossDBs!;
        var damage = RaidWounds.Take(battle, told, bosses.ConvertAll(static boss => boss.BossCurrentHP),
            index => raids.GetRaidBossMaxHP(content, stage.Id, index), stage.UseBossAIPhaseSync, results => battle.Update(call.Account, results, raids));
        // The battle holds the health of its current boss only, so those before him are set to 0
        // here. If it stands at index 1 with 300 health, boss 0 gets 0, boss 1 gets 300 and boss 2
        // stays as he was. List positions equal BossIndex because Create fills the list in that
        // order.
        foreach (var boss in bosses.Where(boss => boss.BossIndex < battle.RaidBossIndex))
            boss.BossCurrentHP = 0;
        bosses[battle.RaidBossIndex].BossCurrentHP = battle.CurrentBossHP;
        bosses[battle.RaidBossIndex].BossGroggyPoint = battle.CurrentBossGroggy;
        return damage;
    }

    private RaidTeamSettingDB Remember(EchelonDB team, RaidBook book)
    {
        var remembered = new RaidTeamSettingDB
        {
            AccountId = call.Account,
            TryNumber = book.Tries.Count + 1,
            EchelonType = team.EchelonType,
            MainCharacterDBs = Fighters(team.MainSlotServerIds),
            SupportCharacterDBs = Fighters(team.SupportSlotServerIds),
        };
        if (book.Borrowed is not AssistCharacterDB guest)
            return remembered;
        // From here on the room refuses another loan, and clearing Borrowed keeps the guest out of
        // the next try.
        book.Room!.ClanAssistUsed = true;
        book.Borrowed = null;
        var members = book.IsBorrowedForSupport ? remembered.SupportCharacterDBs : remembered.MainCharacterDBs;
        // The guest takes the lowest free slot: beside members in 0, 1 and 3 she gets 2. One more
        // slot is searched than there are members, so a free one is always found.
        members.Add(new()
        {
            ServerId = guest.AssistCharacterServerId,
            UniqueId = guest.UniqueId,
            StarGrade = guest.StarGrade,
            Level = guest.Level,
            SlotIndex = Enumerable.Range(0, members.Count + 1).First(slot => !members.Exists(member => member.SlotIndex == slot)),
            AccountId = guest.AccountId,
            IsAssist = true,
            HasWeapon = guest.WeaponDB != null,
        });
        return remembered;
    }

    /// <summary>
    /// The index is taken before empty slots (0) are dropped, so gaps stay: ids 5, 0, 7 give the
    /// slots 0 and 2.
    /// </summary>
    private List<RaidCharacterDB> Fighters(List<long> slots) =>
    [
        .. slots.Index().Where(static slot => slot.Item != 0).Select(slot => (slot.Index, Student: call.Ledger.Character(slot.Item)))
            .Select(slot => new RaidCharacterDB
            {
                ServerId = slot.Student.ServerId,
                UniqueId = slot.Student.UniqueId,
                StarGrade = slot.Student.StarGrade,
                Level = slot.Student.Level,
                SlotIndex = slot.Index,
                AccountId = call.Account,
                HasWeapon = call.Read(Books.Weapons).Exists(weapon => weapon.BoundCharacterServerId == slot.Student.ServerId),
            }),
    ];

    /// <summary>
    /// End calls this for each battle outside of practice, won or not, so joining and damage count
    /// even while the boss stands.
    /// </summary>
    private void Count(RaidStageInfo stage, long damage, BattleSummary summary)
    {
        call.Did(content == ContentType.Raid ? MissionCompleteConditionType.Achieve_JoinRaidCount
            : MissionCompleteConditionType.Achieve_JoinEliminateRaidCount);
        call.Did(MissionCompleteConditionType.Reset_JoinSpecificRaidCount, 1, stage.Id);
        call.Did(MissionCompleteConditionType.Reset_RaidDamageAmountOnOneBattle, damage);
        // Only a won battle reports its time, cut to whole seconds: 89.9 counts as 89.
        if (summary.IsPlayerWin)
            call.Did(MissionCompleteConditionType.Reset_ClearRaidTimeLimitFromSecond, (long)summary.EndTime.TotalSeconds, stage.Id);
    }

    /// <summary>The points count for the season, and the best room of each boss for the ranking.</summary>
    private void Enlist(RaidDB room, RaidStageInfo stage, long points)
    {
        var page = ChangePage(room.SeasonId);
        // The total grows with each room, even one that is worse than the best.
        page.Total += points;
        // An equal result changes nothing either, so the teams of the earlier room stay in the
        // ranking.
        if (points <= page.Best.GetValueOrDefault(stage.RaidBossGroup))
            return;
        page.Best[stage.RaidBossGroup] = points;
        var ranking = call.Change(Books.RaidRanking(content, room.SeasonId));
        if (ranking.Find(player => player.Account == call.Account) is not RaidRankingPage mine)
            ranking.Add(mine = new() { Account = call.Account });
        // Name, level and student are those of the moment of the record; they are renewed only
        // with a better one.
        mine.Name = call.Ledger.Account.Nickname ?? "";
        mine.Level = call.Ledger.Account.Level;
        mine.Student = call.Ledger.Representative;
        mine.Points[stage.RaidBossGroup] = points;
        // A copy of the list, taken while the room's tries are still in the book.
        mine.Teams[stage.RaidBossGroup] = [.. Book.Tries];
    }

    private void Leave()
    {
        var book = Changed;
        book.Room = null;
        book.Battle = null;
        book.IsFighting = false;
        book.Borrowed = null;
        book.Tries = [];
    }

    /// <summary>A room that ends before its boss falls earns the share of health that was taken from him.</summary>
    private long Settle(RaidDB room)
    {
        var stage = Stage(room.UniqueId);
        var whole = raids.GetRaidStageMaxHitPoint(content, stage.Id);
        // Int128 keeps the product from overflowing before it is divided. With a share of 400
        // points, 1000000 health in all and 250000 left, 400 * 750000 / 1000000 gives 300.
        // Practice and a stage without health give 0.
        var points = room.IsPractice || whole <= 0 ? 0
            : (long)((Int128)stage.HPPercentScore * Math.Clamp(whole - room.SessionHitPoint, 0, whole) / whole);
        // Neither Won is touched, so a room settled this way opens no higher difficulty and can't
        // be swept.
        if (points > 0)
            Enlist(room, stage, points);
        Leave();
        return points;
    }

    private void CloseOldRoom()
    {
        if (Book.Room is not RaidDB room || room.End > call.Now)
            return;
        // Best and rank must be read before Settle, which may change both. Visit later shows them
        // as the state before the result.
        var ending = new RaidEnding { BestBefore = PageOf(room.SeasonId).BestPoint, RankingBefore = RankIn(room.SeasonId) };
        ending.Points = Settle(room);
        // What is told belongs to the season that the lobby shows.
        if (!room.IsPractice && room.SeasonId == LastSeason?.Id)
            Changed.Ending = ending;
    }

    /// <summary>
    /// A season that isn't found gives 0, the same as a player without a result.
    /// </summary>
    private long RankIn(long seasonId) => raids.GetRaidSeasonInfo(content, seasonId) is RaidSeasonInfo season
        ? new RaidRanking(call, season).RankOf(call.Account) : 0;

    public TAnswer GiveUp<TAnswer>(AnyRaidGiveUpRequest request) where TAnswer : AnyRaidGiveUpResponse, new()
    {
        var room = OpenRoom(request.RaidServerId);
        // Settle must come first: RaidRanking reads the pages when it is built and wouldn't show
        // these points otherwise.
        var points = Settle(room);
        var ranking = new RaidRanking(call, Season);
        var rank = ranking.RankOf(call.Account);
        TellRewards();
        return new()
        {
            Tier = ranking.TierOf(rank),
            RaidGiveUpDB = room.IsPractice ? null
                : new() { Ranking = rank, RankingPoint = points, BestRankingPoint = BestOf(room.SeasonId, Stage(room.UniqueId)) },
        };
    }

    /// <summary>What was won in this season is won again, as often as there are tickets.</summary>
    public TAnswer Sweep<TAnswer>(long stageId, long count) where TAnswer : AnyRaidSweepResponse, new()
    {
        var season = OpenSeason;
        var stage = Stage(stageId);
        CloseOldRoom();
        // Only a stage won in this season can be repeated, and not while a room is open. The
        // points come from its best win.
        if (count is < 1 or > int.MaxValue || Book.Room != null || !PageOf(season.Id).Won.TryGetValue(stageId, out var points))
            throw new GameError(WebAPIErrorCode.RaidRoomCanNotCreate, "There is nothing to repeat.");
        // All tickets are paid before the first reward is given.
        call.Ledger.Pay(stage.GetEnterCost(), count);
        var runs = new List<List<ParcelInfo>>();
        for (var i = 0; i < count; i++)
            runs.Add(call.Ledger.Give(stage.ClearStageReward));
        var page = ChangePage(season.Id);
        // Three runs of a win worth 500 add 1500 to the total. Best and the ranking stay as they
        // are, since Enlist isn't called.
        page.Total += points * count;
        call.Did(content == ContentType.Raid ? MissionCompleteConditionType.Achieve_JoinRaidCount
            : MissionCompleteConditionType.Achieve_JoinEliminateRaidCount, count);
        TellRewards();
        return new() { TotalSeasonPoint = page.Total, Rewards = runs };
    }
}
