/*
 * Saves an account's teams and keeps its formation presets, two books that don't touch each other
 * here. A save is padded to full slots, checked against the account's members and its other teams,
 * tidied, and then takes the place of the team with the same type and number. Presets name kinds
 * of character instead of owned ones; their calls go through Group, which completes the preset
 * book by way of Presets, marks it as changed and hands out one group to write into.
 */
namespace Zorv.LocalServer;

/// <summary>Teams, and formations kept for later.</summary>
internal static class EchelonCalls
{
    public static void Register(GameServer server)
    {
        server.On<EchelonSaveRequest, EchelonSaveResponse>(Save);
        server.On<EchelonPresetListRequest, EchelonPresetListResponse>(static (call, _) => new() { PresetGroupDBs = [.. Presets(call)] });
        server.On<EchelonPresetSaveRequest, EchelonPresetSaveResponse>(SavePreset);
        server.On<EchelonPresetGroupRenameRequest, EchelonPresetGroupRenameResponse>(RenameGroup);
    }

    private static EchelonSaveResponse Save(ServerCall call, EchelonSaveRequest request)
    {
        // Students and support units are put together because both the validity check and the
        // mulligan clean-up below look members up in one list.
        var members = call.Read(Books.Characters).Concat(call.Read(Books.SupportUnits)).ToList();
        // A missing team fails this pattern too, so that sent is not null from here on.
        if (request.EchelonDB is not { EchelonType: > EchelonType.None } sent || !Enum.IsDefined(sent.EchelonType))
            throw new GameError(WebAPIErrorCode.EchelonTypeNotAcceptable, "There are no such teams.");
        // What a team is used for isn't the client's to say.
        var team = new EchelonDB(sent) { AccountServerId = call.Account };
        // Padding comes before the validity check, so that a short list is judged as a team with
        // empty places: [7, 9] becomes [7, 9, 0, 0].
        Fill(team.MainSlotServerIds, 4);
        Fill(team.SupportSlotServerIds, 2);
        // No screen shows a team beyond them, and its students would be bound unseen.
        var code = team.EchelonNumber > EchelonDBService.CountOf(team.EchelonType) ? WebAPIErrorCode.EchelonNotFound
            : EchelonDBService.CheckSaveEchelonRequestValidity(team, members);
        if (code != WebAPIErrorCode.None)
            throw new GameError(code, $"The team {team.EchelonNumber} of {team.EchelonType} can't be like that.");
        var teams = call.Change(Books.Echelons);
        // The team's own number is left out, or saving a team again would clash with its former
        // self.
        var others = EchelonDBService.Filter(teams, team.EchelonType).Where(other => other.EchelonNumber != team.EchelonNumber);
        if (EchelonDBService.Contains(others, team.AllCharacterServerIds))
            throw new GameError(WebAPIErrorCode.EchelonAssignCharacterOnOtherEchelon, "Somebody belongs to another team.");
        // A leader who isn't among the fighters gives way to the first of them, or to 0 when there
        // are none.
        if (!team.BattleCharacterServerIds.Contains(team.LeaderServerId))
            team.LeaderServerId = team.BattleCharacterServerIds.FirstOrDefault();
        // The team holds server ids but the mulligan list holds kinds, so the members are
        // translated first. Cards of students who have left the team then drop out.
        var kinds = members.Where(member => team.ContainsCharacter(member.ServerId)).Select(static member => member.UniqueId).ToHashSet();
        team.SkillCardMulliganCharacterIds.RemoveAll(id => !kinds.Contains(id));
        // Removing before adding keeps one record for each pair of type and number; without it the
        // old team would stay beside the new one.
        teams.RemoveAll(other => other.EchelonType == team.EchelonType && other.EchelonNumber == team.EchelonNumber);
        teams.Add(team);
        return new() { EchelonDB = team };
    }

    private static void Fill(List<long> slots, int count)
    {
        // 0 stands for an empty place. A list that is long enough already is left as it is.
        while (slots.Count < count)
            slots.Add(0);
    }

    /// <summary>Every group is there, and in it every place.</summary>
    private static List<EchelonPresetGroupDB> Presets(ServerCall call)
    {
        var constants = ConstData.CommonData;
        var groups = call.Read(Books.Presets);
        // New groups go on from the count, so that a group's place in the list matches its index:
        // with 2 kept and 5 wanted, 2, 3 and 4 are added.
        for (var i = groups.Count; i < constants.FormationPresetNumberOfEchelonTab; i++)
            groups.Add(new EchelonPresetGroupDB(i));
        foreach (var group in groups)
            for (var i = 0; i < constants.FormationPresetNumberOfEchelon; i++)
                group[i] ??= new EchelonPresetDB(group.GroupIndex, i);
        return groups;
    }

    private static EchelonPresetGroupDB Group(ServerCall call, int index)
    {
        // The group is taken from the list that was read while the book is marked through Change,
        // so callers rely on both being the same list when they write into the group.
        var groups = Presets(call);
        call.Change(Books.Presets);
        return index >= 0 && index < groups.Count ? groups[index]
            : throw new GameError(WebAPIErrorCode.EchelonPresetInvalidSave, $"There is no group {index}.");
    }

    private static EchelonPresetSaveResponse SavePreset(ServerCall call, EchelonPresetSaveRequest request)
    {
        var sent = request.PresetDB ?? throw new GameError(WebAPIErrorCode.EchelonPresetInvalidSave, "No formation was sent.");
        var group = Group(call, sent.GroupIndex);
        // Presets has filled the configured places, so null here means an index without a place.
        // The lengths must be exact, as nothing is padded for presets.
        if (group[sent.Index] == null || sent.StrikerUniqueIds.Length != 4 || sent.SpecialUniqueIds.Length != 2)
            throw new GameError(WebAPIErrorCode.EchelonPresetInvalidSave, $"There is no place {sent.Index}.");
        var preset = new EchelonPresetDB(sent.GroupIndex, sent.Index, sent.StrikerUniqueIds, sent.SpecialUniqueIds, sent.LeaderUniqueId,
            sent.MulliganUniqueIds)
        {
            Label = Name(sent.Label, ConstData.CommonData.FormationPresetEchelonSlotTextLength),
        };
        // Empty places are left out, or two of them would count as the same student twice: 5, 0,
        // 0, 7 and 9, 0 leave 5, 7, 9.
        long[] members = [.. preset.StrikerUniqueIds.Concat(preset.SpecialUniqueIds).Where(static id => id != 0)];
        if (members.Distinct().Count() != members.Length
            || members.Any(id => !DataManager.Need<CharacterData>().TryGetCharacterData(id, out _)))
            throw new GameError(WebAPIErrorCode.EchelonPresetInvalidSave, "Nobody can stand there twice.");
        group[preset.Index] = preset;
        return new() { PresetDB = preset };
    }

    private static EchelonPresetGroupRenameResponse RenameGroup(ServerCall call, EchelonPresetGroupRenameRequest request)
    {
        var group = Group(call, request.PresetGroupIndex);
        // Writing to the group is enough to keep the name, as Group has marked the book already.
        // An empty name is stored as null.
        group.GroupLabel = Name(request.PresetGroupLabel, ConstData.CommonData.FormationPresetEchelonTabTextLength);
        return new() { PresetGroupDB = group };
    }

    /// <summary>Without a name a formation is called by its number.</summary>
    private static string? Name(string? text, long longest) =>
        Texts.Checked(text, longest, WebAPIErrorCode.EchelonPresetLabelLengthInvalid) is { Length: > 0 } name ? name : null;
}
