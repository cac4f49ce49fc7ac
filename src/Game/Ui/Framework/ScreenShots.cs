namespace Zorv.Ui;

/// Screens as `./play --shot` shows them, filled with something to look at.
internal static class ScreenShots
{
    public static void Register()
    {
        Add("UIPopup_System", static () => UIManager.Instance.OpenAsync<UIPopup_System>(popup => popup!.InitializeOkCancel(
            ScreenLooks.Localize("POPUP_TITLE_NOTICE"), "정말로 게임을 종료하시겠습니까?\n[2E8C93]ゲームを終了しますか?[-]", ScreenLooks.Localize("BUTTON_OK"), ScreenLooks.Localize("BUTTON_CANCEL"), null, null)));
        Add("UIPopup", static () => UIManager.Instance.OpenAsync<UIPopup>(popup => popup!.InitializeByInput(2, "안내", "새로운 소식이 도착했습니다.", null, 0, "확인", "나중에")));
        Add("UIPopup_Sort", static () => UIManager.Instance.OpenAsync<UIPopup_Sort>(popup => popup!.Initialize([SortingRule.Level, SortingRule.StarGrade, SortingRule.Name, SortingRule.School, SortingRule.AttackPower], SortingRule.Level, null, null)));
        Add("UIPopup_Filter", static () => UIManager.Instance.OpenAsync<UIPopup_Filter>(popup => popup!.InitializeForItem(ItemFilter.Coin, null)));
        Add("UILoading", static () => UIManager.Instance.OpenAsync<UILoading>(screen => screen!.SetProgress(0.4f)));
        Shots.Register("UIToast", static () =>
        {
            Begin();
            TaskManager.Instance.Initialize();
            var toasts = TaskManager.Instance.GetTask<ToastTask>()!;
            toasts.ShowToast("편성이 저장되었습니다.", ToastType.Social_Center, 5);
            toasts.ShowToast("スキルポイントが足りません", ToastType.Tactic_Left, 5);
            toasts.ShowMissionToast("임무를 3회 완료하기", "", 5, 2, 3);
        });
    }

    /// Screens outlive scenes, so those of the shot before are closed.
    private static void Begin()
    {
        if (!DataManager.Has<LocalizeInBuildData>())
            DataManager.LoadDataFromAsset<LocalizeInBuildData>();
        UIManager.Instance.CloseAll();
        ScreenLooks.RefreshLanguage();
    }

    private static void Add(string name, Action open) => Shots.Register(name, () =>
    {
        Begin();
        open();
    }, () => UIManager.Instance.Get(name) is { SceneObject.ActiveSelf: true });
}
