/*
 * Runs a fight against a raid boss over two calls, joined by the entry in the WorldRaid book.
 * Enter checks stage, team and price and stores the boss to be fought. End demands that entry,
 * checks again and removes it; then Wound applies the damage, the price is paid, Keep stores the
 * boss and gives rewards, and Count adds to the tally shared by the server's players. The order
 * matters: Price looks at the boss kept before this battle, Count at the one that Keep has just
 * stored. A practice stops after Wound.
 */
namespace Zorv.LocalServer;

/// <summary>Each player fights a boss of her own. It keeps its wounds; its fall takes a share of the shared one.</summary>
internal sealed partial class WorldRaidDesk
{
    private static GameError Refuse(WebAPIErrorCode code, string why) => new(code, why);

    /// <summary>
    /// A stage must exist and its group must belong to this season, so that a request can't pair
    /// one season with another's boss.
    /// </summary>
    private WorldRaidStageInfo Stage(long id) =>
        raids.TryGetStageInfo(id, out var stage) && season.RaidBossGroup.Exists(boss => boss.GroupId == stage.GroupId) ? stage
            : throw Refuse(WebAPIErrorCode.WorldRaidDataNotFound, $"The season {season.SeasonId} has no boss {id}.");

    public WorldRaidEnterBattleResponse Enter(WorldRaidEnterBattleRequest request)
    {
        var stage = Stage(request.UniqueId);
        CheckOpen(stage);
        var team = stage.UseFixedEchelon ? null : StageBattles.Team(call, EchelonType.WorldRaid, request.EchelonId);
        if (team != null)
            CheckMembers(stage, team);
        // Nothing is taken here: the price is worked out again and paid in End. This check keeps a
        // player from fighting a battle that she couldn't pay for.
        if (!request.IsPractice)
            Price(stage, request.IsTicket);
        var book = call.Change(Books.WorldRaid);
        // The entry gets a clone, so the kept boss stays as he was until Keep replaces him. A
        // battle that is left without a result costs him no health.
        var boss = request.IsPractice ? Fresh(stage) : Wounded(stage)?.Clone() ?? Fresh(stage);
        // This replaces an entry whose battle was never ended. The initializer runs before the
        // assignment, so `book.Entry` in the call of Borrow is still the old entry, whose students
        // can be taken over.
        book.Entry = new()
        {
            SeasonId = season.SeasonId,
            StageId = stage.Id,
            IsPractice = request.IsPractice,
            IsTicket = request.IsTicket,
            Boss = boss,
            Borrowed = Borrow(stage, request.AssistUseInfos ?? [], book.Entry),
            BorrowedInFront = [.. (request.AssistUseInfos ?? []).Where(static lent => lent.EchelonSlotType != 1)
                .Select(static lent => lent.CharacterDBId)],
        };
        return new() { RaidBattleDB = boss, AssistCharacterDBs = book.Entry.Borrowed };
    }

    // What must hold at the entry, and still at the end.

    private void CheckOpen(WorldRaidStageInfo stage)
    {
        // A season that can be played outside its time counts as open from BeforehandExposedTime
        // on, with no end checked here.
        if (!season.IsSeasonOpen(call.Now) && !(season.CanPlayNotSeasonTime && call.Now >= season.BeforehandExposedTime))
            throw Refuse(WebAPIErrorCode.WorldRaidSeasonNotOpen, $"The season {season.SeasonId} isn't open.");
        raids.TryGetGroupInfo(stage.GroupId, out var group);
        if (!ListCalls.IsOpen(call, OpenConditionContent.WorldRaid) || !IsMet(season.WorldRaidSeasonOpenConditionId)
            || !IsMet(group!.WorldRaidBossGroupOpenConditionId))
            throw Refuse(WebAPIErrorCode.WorldRaidInvalidOpenCondition, $"The boss {stage.Id} isn't reached yet.");
        var progress = Progress;
        // The code tells what is missing: where the bosses in AnotherBossKilled are beaten, the
        // group itself hasn't opened yet; otherwise they must fall first.
        if (progress.IsAhead(group))
            throw Refuse(progress.AreBeaten(group.AnotherBossKilled) ? WebAPIErrorCode.WorldRaidBossGroupNotOpen
                : WebAPIErrorCode.WorldRaidNotAnotherBossKilled, $"The boss {stage.Id} hasn't come yet.");
        // An ordinary stage needs the shared boss up, a story stage needs him not up, so equal
        // values refuse. Boss up and story stage (true, true) gives WorldRaidBossIsAlive; boss not
        // up and ordinary stage (false, false) gives WorldRaidBossAlreadyDead.
        if (progress.IsUp(group) == stage.IsScenarioBoss)
            throw Refuse(stage.IsScenarioBoss ? WebAPIErrorCode.WorldRaidBossIsAlive : WebAPIErrorCode.WorldRaidBossAlreadyDead,
                $"The boss {stage.Id} can't be fought now.");
        // With DifficultyOpenCondition set, the easier stage isn't asked for. Otherwise it must
        // have been cleared once, and a stage with none before it passes.
        if (!stage.DifficultyOpenCondition && raids.TryGetPreviousStageInfo(stage.Id, out var easier)
            && Find(easier.Id) is not { IsCleardEver: true })
            throw Refuse(WebAPIErrorCode.WorldRaidDifficultyNotOpen, $"The boss {easier.Id} comes before {stage.Id}.");
    }

    private bool IsMet(long conditionId)
    {
        // No condition, or one that the data doesn't know, counts as met.
        if (conditionId == 0 || !DataManager.Need<OpenConditionData>().TryGetWorldRaidConditionInfo(conditionId, out var condition))
            return true;
        var (stages, stories) = (call.Read(Books.Stages).Histories, call.Read(Books.Stories).Histories);
        return condition!.IsMet(call.Now, call.Ledger.Account.Level, Progress.AreBeaten,
            id => stages.Exists(history => history.StageUniqueId == id), id => stories.Exists(history => history.ScenarioUniqueId == id));
    }

    private void CheckMembers(WorldRaidStageInfo stage, EchelonDB team)
    {
        if (!raids.TryGetGroupInfo(stage.GroupId, out var group) || group.EchelonConstraintGroupId == 0)
            return;
        // A group with a constraint but no list admits nobody, so any of the caller's own students
        // in the team is refused.
        var admitted = group.AvailableCharacterIds ?? [];
        if (call.Read(Books.Characters).Exists(student => team.AllCharacterWithoutTSSServerIds.Contains(student.ServerId)
            && !admitted.Contains(student.UniqueId)))
            throw Refuse(WebAPIErrorCode.WorldRaidContainBlackListCharacter, $"Somebody of the team can't fight {stage.Id}.");
    }

    /// <summary>A battle that is begun anew doesn't pay again for the students that it borrows.</summary>
    private List<AssistCharacterDB> Borrow(WorldRaidStageInfo stage, List<ClanAssistUseInfo> wanted, WorldRaidEntry? before)
    {
        if (wanted.Count > stage.AssistCharacterLimitCount)
            throw Refuse(WebAPIErrorCode.WorldRaidAssistCharacterLimitOver, $"At most {stage.AssistCharacterLimitCount} may be borrowed.");
        // Students are taken over from the old entry if it was for the same stage and season; for
        // another stage they are rented, and paid for, again.
        var known = before?.StageId == stage.Id && before.SeasonId == season.SeasonId ? before.Borrowed : [];
        var borrowed = wanted.ConvertAll(one => known.Find(lent => lent.AssistCharacterServerId == one.CharacterDBId)
            ?? AssistCalls.Rent(call, one, EchelonType.Raid));
        if (borrowed.Count > 0)
            call.Ledger.TellPurse();
        return borrowed;
    }

    /// <summary>What the battle costs at its end; refused when it can't be paid now.</summary>
    private ParcelCost? Price(WorldRaidStageInfo stage, bool isTicket)
    {
        if (stage.IsScenarioBoss)
            return null;
        ParcelCost? cost;
        if (isTicket)
        {
            // The cost may differ when a wounded boss is waiting. End therefore has to ask before
            // Keep changes that boss, or the price could be another than at the entry.
            raids.TryGetStageCost(season.SeasonId, stage.Id, Wounded(stage) != null, out cost);
        }
        else
        {
            if (!season.CanWorldRaidGemEnter)
                throw Refuse(WebAPIErrorCode.WorldRaidCannotGemEnter, "Gems open nothing here.");
            if (GemEntries.ContentValue >= ConstData.CommonData.WorldRaidGemEnterAmout)
                throw Refuse(WebAPIErrorCode.WorldRaidGemEnterCountLimitOver, "No more gems are taken today.");
            cost = new([new ParcelInfo(CurrencyTypes.Gem, ConstData.CommonData.WorldRaidGemEnterCost)]);
        }
        // A null cost passes as nothing to pay, as it does for a story boss above.
        return cost == null || call.Ledger.CanPay(cost) ? cost
            : throw Refuse(WebAPIErrorCode.AccountCurrencyCannotAffordCost, $"The boss {stage.Id} can't be paid for.");
    }

    private ResetableContentValueDB GemEntries => call.Ledger.Counter(ResetContentType.WorldRaidGemEnterCount);

    // The caller's own boss.

    private WorldRaidLocalBossDB? Find(long stageId) => Played(call, season.SeasonId).Find(boss => boss.UniqueId == stageId);

    /// <summary>Null where the next battle meets a fresh one.</summary>
    private RaidBattleDB? Wounded(WorldRaidStageInfo stage) =>
        stage.SaveCurrentLocalBossHP && Find(stage.Id)?.RaidBattleDB is { IsClear: false } boss ? boss : null;

    /// <summary>
    /// Health of zero or less in the data becomes 1, since Wound reads 0 as fallen and a fresh boss
    /// would be cleared at once.
    /// </summary>
    private long Health(WorldRaidStageInfo stage, int index) => raids.TryGetLocalBossMaxHP(stage.Id, index, out var health) ? Math.Max(1, health)
        : throw Refuse(WebAPIErrorCode.WorldRaidDataNotFound, $"Nobody knows the health of {stage.Id}.");

    private RaidBattleDB Fresh(WorldRaidStageInfo stage) =>
        new(ContentType.WorldRaid, stage.Id, new() { ContentType = ContentType.WorldRaid, BossCurrentHP = Health(stage, 0) },
            new(call.Account, call.Ledger.Representative, call.Ledger.Account.Nickname ?? ""))
        {
            CurrentBossAIPhase = RaidWounds.FirstPhase(stage.UseBossAIPhaseSync)
        };

    // The result.

    public void End(WorldRaidBattleResultRequest request)
    {
        var stage = Stage(request.UniqueId);
        // The result must fit the stored entry in season and stage, and its summary must name the
        // same stage. Without an entry, as after a result already taken, it is refused.
        if (call.Read(Books.WorldRaid).Entry is not WorldRaidEntry entry || entry.SeasonId != season.SeasonId || entry.StageId != stage.Id
            || request.Summary is not { RaidSummary: RaidSummary raid } summary || summary.StageId != stage.Id)
            throw Refuse(WebAPIErrorCode.WorldRaidBattleResultUpdateFailed, "No such battle was entered.");
        CheckOpen(stage);
        CheckFighters(stage, entry, request.EchelonId, summary);
        // The entry serves for one result. The local `entry` still holds the boss for the steps
        // below.
        call.Change(Books.WorldRaid).Entry = null;
        var damage = Wound(stage, entry.Boss, raid.RaidBossResults);
        if (entry.IsPractice)
            return;
        call.Ledger.Pay(Price(stage, entry.IsTicket));
        // Counted after Price has passed, or the last entry allowed would fail its own limit. With
        // a limit of 3, a count of 2 passes and then becomes 3.
        if (!entry.IsTicket && !stage.IsScenarioBoss)
            GemEntries.Update(call.Now, 1, out _);
        Keep(stage, entry.Boss, summary);
        Count(stage, damage, summary);
    }

    private void CheckFighters(WorldRaidStageInfo stage, WorldRaidEntry entry, long teamNumber, BattleSummary summary)
    {
        // For a fixed echelon the list stays empty, as no team of the caller's was sent. Otherwise
        // the team is read anew, and the borrowed students in front are added because they aren't
        // part of the stored echelon.
        List<List<long>> sent = [];
        if (!stage.UseFixedEchelon)
        {
            var team = StageBattles.Team(call, EchelonType.WorldRaid, teamNumber);
            CheckMembers(stage, team);
            sent.Add([.. team.BattleCharacterServerIds, .. entry.BorrowedInFront]);
        }
        StageBattles.Check(summary, stage.BattleDuration, sent, WebAPIErrorCode.WorldRaidBattleResultUpdateFailed);
    }

    private long Wound(WorldRaidStageInfo stage, RaidBattleDB boss, RaidBossResultCollection told)
    {
        // One health for each boss of the stage, full except for the current one, which the next
        // line sets to what he has left. Bosses of 100 and 50 with the first at 30 give [30, 50].
        List<long> left = [.. Enumerable.Range(0, stage.UseBossIndex ? stage.BossCharacterIds.Count : 1).Select(index => Health(stage, index))];
        left[boss.RaidBossIndex] = boss.CurrentBossHP;
        // Take trims the told results to `left` and hands them to this update. If that returns
        // false, the damage is 0 and the battle doesn't move on to the next boss.
        var damage = RaidWounds.Take(boss, told, left, index => Health(stage, index), stage.UseBossAIPhaseSync,
            results => boss.Update(call.Account, results, raids));
        // Take sets the health of the next boss when one falls, so 0 is left over just when there
        // is no next one.
        boss.IsClear = boss.CurrentBossHP == 0;
        return damage;
    }

    /// <summary>A story boss pays for his first fall alone: he costs nothing.</summary>
    private void Keep(WorldRaidStageInfo stage, RaidBattleDB boss, BattleSummary summary)
    {
        var book = call.Change(Books.WorldRaid);
        if (Find(stage.Id) is not WorldRaidLocalBossDB own)
            book.Bosses.Add(own = NewBoss(stage));
        // No unfinished battle was kept, so a new run begins and its time starts from zero. This
        // has to come before the time is added and before RaidBattleDB is replaced.
        if (own.RaidBattleDB is not { IsClear: false })
            own.TacticMscSum = 0;
        own.AccumulateClearTime(Math.Clamp((long)summary.EndTime.TotalMilliseconds, 0, stage.BattleDuration));
        // A cleared boss is kept even where wounds aren't saved, because Count reads IsClear from
        // here. Wounded treats him as gone, so the next battle gets a fresh one.
        own.RaidBattleDB = boss.IsClear || stage.SaveCurrentLocalBossHP ? boss : null;
        call.Ledger.Give(stage.BattleEndRewards);
        if (!boss.IsClear)
            return;
        // IsCleardEver still tells of earlier battles here; setting it first would cost a story
        // boss his one reward.
        if (!stage.IsScenarioBoss || !own.IsCleardEver)
            call.Ledger.Give(stage.ClearRewards);
        own.IsCleardEver = true;
        StageBattles.CountVictory(call, summary);
    }

    private long DamageToAll(WorldRaidStageInfo stage, BattleSummary summary)
    {
        var team = summary.Group01Summary!;
        var fighters = team.Heroes.Concat(team.Supporters).Select(static one => one.ServerId).ToHashSet();
        var bonus = season.UseFavorRankBuff ? raids.GetFavorBonus(call.Read(Books.Characters)
            .Where(student => fighters.Contains(student.ServerId)).Select(static student => student.FavorRank)) : 0;
        // The shared boss loses the stage's fixed figure, not the damage dealt. A bonus of a tenth
        // of the Multiplier turns 1,000 into 1,100; fractions are cut off.
        return (stage.DamageToWorldBoss ?? 0) * (BasisPoint.Multiplier + bonus) / BasisPoint.Multiplier;
    }

    private void Count(WorldRaidStageInfo stage, long damage, BattleSummary summary)
    {
        // Story bosses leave the shared tally alone, but count for the missions below.
        if (!stage.IsScenarioBoss)
        {
            var tally = call.Change(Books.WorldRaidTally(season.SeasonId));
            if (!tally.Fighters.TryGetValue(stage.GroupId, out var fighters))
                tally.Fighters[stage.GroupId] = fighters = [];
            fighters.Add(call.Account);
            // Fighting is enough to be listed as a fighter; damage to the shared boss needs the
            // caller's own one to have fallen in this battle.
            if (Find(stage.Id)?.RaidBattleDB is { IsClear: true })
                tally.Damage[stage.GroupId] = tally.Damage.GetValueOrDefault(stage.GroupId) + DamageToAll(stage, summary);
            call.Did(MissionCompleteConditionType.Reset_JoinWorldRaidTypeNumber, 1, stage.GroupId);
            call.Did(MissionCompleteConditionType.Reset_TotalDamageToWorldRaid, damage, stage.GroupId);
        }
        call.Did(MissionCompleteConditionType.Reset_JoinWorldRaidBattleWithTagCount, 1, stage.GroupId);
        if (summary.IsPlayerWin)
            call.Did(MissionCompleteConditionType.Reset_ClearWorldRaidTimeLimitFromSecond, (long)summary.EndTime.TotalSeconds, stage.Id);
    }
}
