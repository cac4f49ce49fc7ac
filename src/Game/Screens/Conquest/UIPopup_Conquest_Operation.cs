namespace Zorv.Screens;

/// <summary>Work on an own base: who stands there, what a turn brings, and how many are done in one go.</summary>
public sealed class UIPopup_Conquest_Operation : UIBase
{
    private const int MainSlots = 4, SupportSlots = 2;

    [Bind] public Label stageNameLabel = null!, teamLabel = null!, bonusLabel = null!, countLabel = null!;
    [Bind] public ScrollView rewardScroll = null!;
    [Bind] public Grid rewardGrid = null!;
    [Bind] public UISmallParcelCard rewardCard = null!;
    [Bind] public ZorvButton minusButton = null!, plusButton = null!, maxButton = null!, teamButton = null!, StartButton = null!;
    [Bind] public UIAdmissionDisplay admissionDisplay = null!;

    private readonly List<UISmallParcelCard> rewardParcels = [];
    private UIConquest? uiConquest;
    private ConquestTile selectedTileData = null!;
    private long count = 1;

    private static ConquestContentObject Conquest => ZorvAccount.Instance.ConquestContentObject;

    private ConquestTileExcel Row => selectedTileData.ConquestTileExcel;

    private ParcelInfo Cost => new(Row.ManageCostType, Row.ManageCostId, Row.ManageCostAmount);

    private ConquestGroupBonusExcelData? Bonus =>
        DataManager.Need<ConquestData>().TryGetConquestGroupBonus(Row.GroupBonusId, out var bonus) ? bonus : null;

    /// <summary>What can be paid, and one at least, so that the button can tell what is short.</summary>
    private long MaxCount => Math.Max(1, ZorvAccount.Instance.GetCurrentAssetCount(Cost) / Math.Max(1, Cost.Amount));

    private List<CharacterObject> Team
    {
        get
        {
            var team = Conquest.ConquestEchelonDBs?.Find(echelon => echelon.TileUniqueId == selectedTileData.TileUniqueId)?.EchelonDB;
            return [.. ZorvAccount.Instance.CharacterInventory.All.Where(student => team?.ContainsCharacter(student.ServerId) == true)];
        }
    }

    protected override void OnCreate()
    {
        base.OnCreate();
        minusButton.onClick.Add(() => SetCount(count - 1));
        plusButton.onClick.Add(() => SetCount(count + 1));
        maxButton.onClick.Add(() => SetCount(MaxCount));
        teamButton.onClick.Add(SendStudents);
        StartButton.onClick.Add(OnClickStartButton);
        this.Hear<ConquestDeployEchelonNetworkMessage>(_ => SetEchelonData());
        this.Hear<CurrencyUpdateMessage>(_ => SetCount(count));
        this.Hear<ConquestManageBaseResponseMessage>(ShowResult);
    }

    /// <summary>Before it opens.</summary>
    public void SetData(UIConquest screen, ConquestTile tile)
    {
        uiConquest = screen;
        selectedTileData = tile;
        count = 1;
    }

    public override void SampleLoading() => selectedTileData = UIConquest.SampleTile(ConquestTileType.Base, out _);

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        stageNameLabel.Text = ScreenLooks.Localize(Row.TileNameLocalize);
        SetEchelonData();
        SetCount(count);
    }

    /// <summary>What the team there brings is computed as the server does.</summary>
    public void SetEchelonData()
    {
        var (team, bonus) = (Team, Bonus);
        var helpers = bonus == null ? 0 : team.Count(student => bonus.Schools.Contains(student.School));
        teamLabel.Text = team.Count == 0 ? ScreenLooks.Localize("UI_Conquest_Work_Nobody")
            : string.Join(", ", team.Select(static student => student.Name));
        bonusLabel.Text = bonus == null ? "" : EventTexts.Format("UI_Conquest_Work_Schools",
            string.Join(", ", bonus.Schools.Select(static school => ScreenLooks.Localize($"SchoolName_{school}"))), helpers);
        DataManager.Need<ConquestData>().TryGetConquestDisplayedStageRewardParcelInfo(Row.ConquestRewardId, out var rewards);
        rewards = rewards.FindAll(static reward => ConquestService.GetManageRewardTags().Contains(reward.Tag));
        rewards.AddRange(rewards.Select(reward => ConquestService.GetManageBonus(bonus, helpers, reward.Parcel)).OfType<ParcelInfo>()
            .Select(static extra => (extra, RewardTag.EventBonus)).ToArray());
        ConquestCards.Show(rewardParcels, rewardCard, rewardGrid, rewards);
        rewardScroll.ResetPosition();
    }

    private void SetCount(long wanted)
    {
        if (selectedTileData == null)
            return;
        count = Math.Clamp(wanted, 1, MaxCount);
        countLabel.Text = $"{count}";
        admissionDisplay.SetCost(ZorvAccount.Instance.GetCurrentAssetCount(Cost), count, Cost.Amount, Cost, 0);
    }

    /// <summary>Those of the base's schools first, and nobody who works elsewhere.</summary>
    private void SendStudents()
    {
        if (uiConquest is not UIConquest screen)
            return;
        var elsewhere = (Conquest.ConquestEchelonDBs ?? []).Where(echelon => echelon.TileUniqueId != selectedTileData.TileUniqueId)
            .Select(static echelon => echelon.EchelonDB).OfType<EchelonDB>().ToList();
        var free = ZorvAccount.Instance.CharacterInventory.All
            .Where(student => !elsewhere.Exists(team => team.ContainsCharacter(student.ServerId)))
            .OrderByDescending(student => Bonus?.Schools.Contains(student.School) == true).ToList();
        var team = new EchelonDB();
        team.MainSlotServerIds.AddRange(free.Where(static student => student.SquadType == SquadType.Main).Take(MainSlots)
            .Select(static student => student.ServerId));
        team.SupportSlotServerIds.AddRange(free.Where(static student => student.SquadType == SquadType.Support).Take(SupportSlots)
            .Select(static student => student.ServerId));
        NetworkTaskManager.Send(new ConquestDeployEchelonNetworkTask
        {
            EventContentId = screen.ConquestEventContentId,
            Difficulty = screen.CurrentStageDifficulty,
            TileUniqueId = selectedTileData.TileUniqueId,
            EchelonDB = team
        });
    }

    private void OnClickStartButton()
    {
        if (uiConquest is UIConquest screen && ConquestContentObject.CanPay(new ParcelInfo(Cost.Key, Cost.Amount * count)))
            NetworkTaskManager.Send(new ConquestManageBaseNetworkTask
            {
                EventContentId = screen.ConquestEventContentId,
                Difficulty = screen.CurrentStageDifficulty,
                TileUniqueId = selectedTileData.TileUniqueId,
                ManageCount = (int)count
            });
    }

    /// <summary>All turns together; then the map shows who was called by the noise.</summary>
    private void ShowResult(ConquestManageBaseResponseMessage message)
    {
        SetCount(1);
        var gained = (message.Response?.ClearParcels ?? []).Concat(message.Response?.ConquerBonusParcels ?? []).SelectMany(static run => run);
        UIManager.Instance.OpenAsync<UIRewardPopup>(popup =>
            popup.Initialize(ParcelService.MergeDuplicateElement(gained), () => uiConquest?.RefreshConquestState(null)));
    }
}
