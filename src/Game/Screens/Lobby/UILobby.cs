namespace Zorv.Screens;

/// <summary>Home: every other screen leads back to it.</summary>
public sealed partial class UILobby : UIBase
{
    [Bind(Optional = true)]
    public ZorvButton? AcademyButton, CharacterInventoryButton, TSSInventoryButton, EquipmentInventoryButton, NonEquipmentInventoryButton, ShopButton, RecruitmentButton,
        FormationButton, CraftButton, CafeButton, StageSelectButton, ClanButton;

    protected override void OnCreate()
    {
        base.OnCreate();
        Wire(AcademyButton, static () => new ByNameUIOpener("UIAcademyLobby").OpenUI());
        Wire(CharacterInventoryButton, static () => UIManager.Instance.OpenAsync<UICharacterCollection>());
        Wire(TSSInventoryButton, static () => UIManager.Instance.OpenAsync("UITSSCollection"));
        Wire(EquipmentInventoryButton, static () => UIManager.Instance.OpenAsync("UIEquipmentInventory"));
        Wire(NonEquipmentInventoryButton, static () => UIManager.Instance.OpenAsync("UINonEquipmentInventory"));
        Wire(ShopButton, static () => UIManager.Instance.OpenAsync("UIShop"));
        Wire(RecruitmentButton, static () => new ByNameUIOpener("UIGacha").OpenUI());
        Wire(FormationButton, static () => UIManager.Instance.OpenAsync<UIFormation>(static screen => screen.Init(UIFormation.From.Lobby, -1, null, default, null, -1, false)));
        Wire(CraftButton, static () => new ByNameUIOpener("UICraftDurationList").OpenUI());
        Wire(CafeButton, static () => new ByNameUIOpener("UICafe").OpenUI());
        Wire(ClanButton, static () => new ByNameUIOpener("UIClanLobby").OpenUI());
        Wire(StageSelectButton, static () => UIManager.Instance.OpenAsync("UIWork"));
    }

    private static void Wire(ZorvButton? button, Action tapped) => button?.onClick.Add(tapped);

    public override void OnOpened(bool isBack)
    {
        GameMain.EndPatchDownload = true;
        base.OnOpened(isBack);
        UIManager.Instance.ClearHistory(true);
    }

    /// <summary>The lobby never closes on the back key.</summary>
    public override void OnAndroidBackButton() => UIManager.Instance.OpenQuitPopup();

    public override void Sample()
    {
        ZorvAccount.Instance.AccountInfo.Level = 10;
        ZorvAccount.Instance.CurrencyInfo.DBCache = new AccountCurrencyDB
        {
            AccountLevel = 10,
            CurrencyDict = new() { [CurrencyTypes.Gold] = 1234567, [CurrencyTypes.GemPaid] = 400, [CurrencyTypes.GemBonus] = 1200, [CurrencyTypes.ActionPoint] = 48 },
            UpdateTimeDict = new() { [CurrencyTypes.ActionPoint] = AssetHost.ServerTime() },
        };
    }
}
