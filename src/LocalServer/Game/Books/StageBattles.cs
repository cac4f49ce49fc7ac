namespace Zorv.LocalServer;

/// <summary>
/// Stages that are a single battle. The client fights, but only for the entry that stands in the books: that stage, that team, once. What
/// it earned follows from the tables.
/// </summary>
internal static class StageBattles
{
    /// <summary>
    /// Takes the fee. An entry that is still open goes on without a second one; that of another stage is given up for it. A mode in which
    /// one stage stands in several places tells which is meant, and may ask for a fee of its own.
    /// </summary>
    public static T Enter<T>(ServerCall call, T save, IReadOnlyCollection<EchelonDB> teams, Func<T, bool>? isSame = null,
        ParcelInfo? fee = null) where T : ContentSaveDB
    {
        var book = call.Change(Books.Stages);
        book.EnteredTeams = [.. teams.Select(static team => team.BattleCharacterServerIds)];
        book.EnteredSupporters = [.. teams.SelectMany(static team => team.SupportSlotServerIds).Where(static id => id != 0)];
        if (book.Entered is T open && open.ContentType == save.ContentType && open.StageUniqueId == save.StageUniqueId
            && isSame?.Invoke(open) != false && IsOpen(call, open))
        {
            open.LastEnterStageEchelonNumber = save.LastEnterStageEchelonNumber;
            return open;
        }
        GiveUp(call);
        ContentSaveDBService.SetContentSaveDBEntranceFeeAndCreateTime(call.Ledger.Account, save, null, save.StageUniqueId, call.Now);
        if (fee != null)
            save.StageEntranceFee = [fee];
        call.Ledger.Pay(save.StageEntranceFee);
        book.Entered = save;
        return save;
    }

    public static bool IsOpen(ServerCall call, ContentSaveDB save) =>
        ContentSaveDBService.IsValidContentSaveDB(save, save.StageUniqueId, call.Now);

    /// <summary>At a login: what can't go on any more isn't offered there, so nothing else would give its fee back.</summary>
    public static void GiveUpLate(ServerCall call)
    {
        if (call.Read(Books.Stages).Entered is ContentSaveDB save && !IsOpen(call, save))
            GiveUp(call);
    }

    /// <summary>Ends the open entry, if there is one, and gives back what a lost battle gives back.</summary>
    public static void GiveUp(ServerCall call)
    {
        if (call.Read(Books.Stages).Entered is not ContentSaveDB save)
            return;
        Forget(call);
        call.Ledger.Refund(ContentSaveDBService.CalcEntranceFeeRefundAmount(save));
    }

    private static void Forget(ServerCall call)
    {
        var book = call.Change(Books.Stages);
        book.Entered = null;
        book.FightingTeam = 0;
    }

    /// <summary>The team that the caller names, fit to fight.</summary>
    public static EchelonDB Team(ServerCall call, EchelonType type, long number)
    {
        var team = call.Read(Books.Echelons).Find(team => team.EchelonType == type && team.EchelonNumber == number);
        return EchelonDBService.CheckDutyAvailableEchelon(team) is var code && code == WebAPIErrorCode.None ? team!
            : throw new GameError(code, $"The team {number} of {type} can't fight.");
    }

    /// <summary>
    /// The entry that a result belongs to. It is closed: a lost battle returns a part of the fee, unless a defeat counts as a victory there,
    /// and a result never counts twice.
    /// </summary>
    public static T Close<T>(ServerCall call, BattleSummary? summary, long duration, WebAPIErrorCode refusal, bool isDefeatFine = false)
        where T : ContentSaveDB
    {
        var book = call.Read(Books.Stages);
        if (summary == null || book.Entered is not T save || save.StageUniqueId != summary.StageId || !IsOpen(call, save))
            throw new GameError(refusal, "No such battle was entered.");
        Check(summary, duration, book.EnteredTeams, refusal);
        if (summary.IsPlayerWin || isDefeatFine)
            call.Change(Books.Stages).Entered = null;
        else
            GiveUp(call);
        return save;
    }

    /// <summary>Whatever the mode: the fighters are those that were sent, and a victory takes its time.</summary>
    public static void Check(BattleSummary summary, long duration, List<List<long>> teams, WebAPIErrorCode refusal)
    {
        var fighters = summary.Group01Summary?.Heroes.Select(static hero => hero.ServerId).Order().ToArray() ?? [];
        if (teams.Count > 0 && !teams.Exists(team => team.Order().SequenceEqual(fighters)))
            throw new GameError(refusal, "Another team was sent there.");
        if (summary.IsPlayerWin && (summary.EndFrame < 1 || summary.EndFrame > BattleService.MilliSecondToLogicFrame(duration) + 1
            || summary.Group01Summary?.Heroes.Any(hero => StoodToTheEnd(hero, summary)) != true))
            throw new GameError(refusal, "No battle goes like that.");
    }

    /// <summary>A team that falls together with the last enemy has won.</summary>
    private static bool StoodToTheEnd(HeroSummary fighter, BattleSummary summary) =>
        fighter.DeadFrame < 0 || fighter.DeadFrame > summary.EndFrame - LogicGameTime.LogicFramePerSecond;

    /// <summary>
    /// Experience for the points that were paid, and for each fighter. Gives the caller's students that it concerns: only those that the
    /// entry names, whatever else the client adds.
    /// </summary>
    public static List<CharacterDB> GiveExperience(ServerCall call, ContentSaveDB save, BattleSummary summary, long battleExp)
    {
        GiveAccountExp(call, save.StageEntranceFee, 1);
        return GiveStudentsExp(call, summary, battleExp);
    }

    public static List<CharacterDB> GiveStudentsExp(ServerCall call, BattleSummary summary, long battleExp)
    {
        var (constants, book, team) = (ConstData.CommonData, call.Read(Books.Stages), summary.Group01Summary!);
        return [.. Feed(team.Heroes, book.EnteredTeams.SelectMany(static one => one), constants.MainSquadExpBonus),
            .. Feed(team.Supporters, book.EnteredSupporters, constants.SupportSquadExpBonus)];

        List<CharacterDB> Feed(IEnumerable<HeroSummary> fighters, IEnumerable<long> entered, long bonus)
        {
            var ids = fighters.Select(static fighter => fighter.ServerId).Intersect(entered).ToHashSet();
            var own = call.Read(Books.Characters).FindAll(student => ids.Contains(student.ServerId));
            foreach (var student in own)
                call.Ledger.GiveCharacterExp(student.UniqueId, battleExp * bonus / BasisPoint.Multiplier);
            return own;
        }
    }

    public static void GiveAccountExp(ServerCall call, IEnumerable<ParcelInfo>? fee, long times)
    {
        var points = (fee ?? []).Where(static cost => cost.Key.Type == ParcelType.Currency
            && cost.Key.Id == (long)CurrencyTypes.ActionPoint).Sum(static cost => cost.Amount);
        if (points > 0)
        {
            call.Ledger.GiveAccountExp(AccountDBService.GetAccountExpGainAmount(points * times).Amount);
            EventSeasons.EarnTokens(call, points * times);
        }
    }

    /// <summary>What every won battle counts for.</summary>
    public static void CountVictory(ServerCall call, BattleSummary summary)
    {
        call.Did(MissionCompleteConditionType.Reset_ClearTaticBattleCount);
        // By their numbers, which were checked; what else the client says of them wasn't.
        var fighters = (summary.Group01Summary?.Heroes ?? []).Select(static hero => hero.ServerId).ToHashSet();
        foreach (var student in call.Read(Books.Characters).Where(student => fighters.Contains(student.ServerId)))
            call.Did(MissionCompleteConditionType.Reset_UseSpecificCharacterCount, 1, student.UniqueId);
    }
}
