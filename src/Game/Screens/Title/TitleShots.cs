/*
 * Registers the title's screens with ScreenShots, each under the name of its type and with made-up
 * content. Add wraps a screen in an action that opens it through UIManager, giving prepare as the
 * first callback of OpenAsync and fill as the second.
 */
namespace Zorv.Screens;

/// <summary>The title's screens as `./play --shot` shows them.</summary>
internal static class TitleShots
{
    public static void Register()
    {
        Add<UITitle>(static screen => (screen.buildVersionLabel!.Text, screen.uIDLabel.Text) = ("Ver : " + Persistent.BuildVcsRevisionNumber, "UID : 12 345 678"));
        Add<UIPatchDownload>(static screen =>
        {
            var progress = new DownloadProgressMessage { CurrentRecievedBytes = 18 << 20, TotalBytes = 27 << 20, SubProgressValue = 100, TotalCount = 31 };
            // The same message goes out twenty times at 100 and then once at 40, so the picture
            // stands partway: 21 messages against a total of 31, and 18 of 27 MiB.
            for (var file = 0; file < 20; file++)
                MessagingSystem.Instance.TriggerMessage(progress);
            progress.SubProgressValue = 40;
            MessagingSystem.Instance.TriggerMessage(progress);
            screen.patchDescriptionLabel.Text = ScreenLooks.Localize("DOWNLOAD_GETTING_UPDATE");
        }, static screen => screen.Initialize(false, false, null));
        Add<UIPopup_System>(static _ => { }, static popup => popup.InitializeOkCancel(ScreenLooks.Localize("POPUP_TITLE_NOTICE"),
            GameSetting.Language == Language.Jp ? "ゲームを終了しますか？" : "게임을 끝내시겠습니까?", ScreenLooks.Localize("BUTTON_OK"), ScreenLooks.Localize("BUTTON_CANCEL"), null, null));
        Add<UIPopup_MailLogin>(static _ => { });
        Add<UIPopup_ServerWaitingConnection>(static _ => { }, static popup => popup.SetData(new(1204)));
    }

    private static void Add<T>(Action<T> fill, Action<T>? prepare = null) where T : UIBase =>
        ScreenShots.Add(typeof(T).Name, () => UIManager.Instance.OpenAsync<T>(screen => prepare?.Invoke(screen!), screen => fill(screen!)));
}
