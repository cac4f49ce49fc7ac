namespace Zorv.Ui;

/// <summary>
/// An account to look at, for screens that `./play --shot` draws: some evenings in, with things to spend and students that can still grow.
/// </summary>
public static class SampleAccount
{
    private const int Level = 20, Owned = 10;

    /// <summary>Server ids of students begin here, so that they can't be taken for table ids.</summary>
    public const long FirstStudent = 1;

    /// <summary>What the client remembers by itself; some screens ask for it while they load.</summary>
    public static void LoadSaves()
    {
        if (!ClientSaveDataRepository.Instance.Contains<OpenedCondition>())
            ClientSaveDataRepository.Instance.Initialize();
        if (!DeviceSaveDataRepository.Instance.Contains<DeviceOption>())
            DeviceSaveDataRepository.Instance.Initialize();
    }

    public static ZorvAccount Fill()
    {
        var account = ZorvAccount.Instance;
        LoadSaves();
        if (account.CharacterInventory.Count > 0)
            return account;
        account.AccountInfo.Level = Level;
        // The player's first steps lie behind her.
        account.AccountInfo.TutorialCompletionIds.AddRange(DataManager.Get<TutorialNewData>()?.GetTutorialList()
            .Select(static row => row.ID) ?? []);
        // Far enough for everything that a stage opens.
        account.CampaignInfo.StageHistoryDBs.AddRange(DataManager.Need<CampaignData>().GetAllStage()
            .Select(static stage => new CampaignStageHistoryDB
            {
                StageUniqueId = stage.Id,
                Star1Flag = true,
                ClearTurnRecord = 1,
                FirstClearRewardReceive = ServerClock.Now,
            }));
        KnowStories();
        account.CurrencyInfo.DBCache = new AccountCurrencyDB
        {
            AccountLevel = Level,
            CurrencyDict = new()
            {
                [CurrencyTypes.Gold] = 1234567,
                [CurrencyTypes.GemPaid] = 400,
                [CurrencyTypes.GemBonus] = 1200,
                [CurrencyTypes.ActionPoint] = 48,
                [CurrencyTypes.MasterCoin] = 340
            },
            UpdateTimeDict = new() { [CurrencyTypes.ActionPoint] = ServerClock.Now },
        };
        // The first students, two supporters among them. The samples of events meet them too, however many join the school later.
        long[] ids = [.. DataManager.Need<CharacterData>().GetCharacterIdsByStudentAndReleaseFilter().Order()];
        account.CharacterInventory.Sync(ids.Take(Owned).Select(Student), true);
        if (ids.Length > 0 && DataManager.Need<WeaponData>().TryGetWeaponExcel(ids[0], out _))
            account.WeaponListInfo.Sync([new WeaponDB { UniqueId = ids[0], Level = 8, Exp = 40, BoundCharacterServerId = FirstStudent }],
                true);
        // What soon expires would be told of over the lobby.
        account.ItemInventory.Sync(DataManager.Need<ItemData>().Ids.Where(static id =>
            !DataManager.Need<ItemData>().TryGetData(id, out var row) || row.ExpirationNotifyDateIn == 0).Select(static (id, i) =>
            new ItemDB { ServerId = 1000 + i, UniqueId = id, StackCount = 12 + id % 40 }), true);
        account.EquipmentInventory.Sync(Pieces(account), true);
        return account;
    }

    /// <summary>No screen tells its first story once more.</summary>
    public static void KnowStories()
    {
        foreach (var (type, groups) in DataManager.Need<ContentsScenarioData>().ContentScenarioGroups)
            foreach (var group in groups)
                ZorvAccount.Instance.ScenarioHistory.Sync(new ScenarioGroupHistoryDB
                {
                    ScenarioGroupUqniueId = group,
                    ScenarioType = (long)type
                });
        foreach (var season in DataManager.Need<EventContentData>().SeasonInfos)
            if (season.MinigamePrologScenarioGroupId is not 0 and var prologue)
                ZorvAccount.Instance.ScenarioHistory.Sync(new ScenarioGroupHistoryDB
                {
                    ScenarioGroupUqniueId = prologue,
                    ScenarioType = (long)ScenarioContentType.EventContent,
                    EventContentId = season.EventContentId
                });
    }

    /// <summary>With a team that can be looked at.</summary>
    public static ZorvAccount FillTeam()
    {
        var account = Fill();
        if (account.EchelonInfo.GetEchelon(EchelonType.Adventure, 1).DB != null)
            return account;
        var team = new EchelonDB(account.AccountInfo.AccountServerId) { EchelonType = EchelonType.Adventure, EchelonNumber = 1 };
        team.TryResetMain(Members(SquadType.Main, 4));
        team.TryResetSupport(Members(SquadType.Support, 2));
        team.LeaderServerId = team.MainSlotServerIds[0];
        account.EchelonInfo.Sync(team);
        return account;

        List<long> Members(SquadType squad, int count) =>
            [.. account.CharacterInventory.All.Where(student => student.SquadType == squad).Select(static student => student.ServerId)
                .Concat(new long[count]).Take(count)];
    }

    private static CharacterDB Student(long id, int number)
    {
        var record = CharacterDBFactory.Create(id);
        record.ServerId = FirstStudent + number;
        record.Level = Math.Max(1, Level - number * 2);
        record.StarGrade = number == 0 ? 5 : Math.Min(5, record.StarGrade + number % 2);
        record.FavorRank = Math.Max(1, 8 - number);
        record.ExSkillLevel = 1 + number % 3;
        record.PublicSkillLevel = 1 + number % 4;
        record.PassiveSkillLevel = 2;
        record.Exp = 20;
        record.IsFavorite = number == 1;
        record.EquipmentServerIds = [number < 3 ? 5000 + number : 0, 0, 0];
        return record;
    }

    /// <summary>Three are worn; of every kind some lie in storage.</summary>
    private static IEnumerable<EquipmentDB> Pieces(ZorvAccount account)
    {
        var table = DataManager.Need<EquipmentItemData>();
        foreach (var student in account.CharacterInventory.All.Take(3).ToArray())
            if (table.GetEquipmentFromCategory(student.GetEquipmentItemCategory(0)) is [var first, ..])
                yield return new EquipmentDB
                {
                    ServerId = student.GetEquipmentItemServerId(0),
                    UniqueId = first.Id,
                    Level = 5,
                    BoundCharacterServerId = student.ServerId
                };
        var next = 6000;
        foreach (var id in table.Ids)
            yield return new EquipmentDB { ServerId = next++, UniqueId = id, StackCount = 3 + id % 30 };
    }
}
