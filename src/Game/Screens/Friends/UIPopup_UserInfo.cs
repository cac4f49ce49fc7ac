using System.Globalization;

namespace Zorv.Screens;

/// <summary>Somebody's card, as far as she shows it.</summary>
public sealed class UIPopup_UserInfo : UIBase
{
    [Bind] public Picture representative = null!;
    [Bind] public Label userName = null!;
    [Bind] public Label userLevel = null!;
    [Bind] public Label comment = null!;
    [Bind] public Label clanName = null!;
    [Bind] public Label friendCount = null!;
    [Bind] public Label characterCount = null!;
    [Bind] public Label friendCode = null!;
    [Bind] public ZorvButton copyButton = null!;

    private string code = "";

    protected override void OnCreate()
    {
        base.OnCreate();
        copyButton.onClick.Add(OnClickCopy);
    }

    /// <summary>What others write is no markup.</summary>
    public void SetData(FriendGetFriendDetailedInfoResponse info)
    {
        foreach (var label in new[] { userName, comment, clanName, friendCode })
            label.HasMarkup = false;
        var texture = DataManager.Get<CharacterData>() is { } characters && characters.TryGetCharacterData(info.RepresentCharacterUniqueId, out var row) ? row.TextureDir : "";
        UIService.SetCharacterParcelTexture(representative, texture, false);
        userName.Text = info.Nickname ?? "";
        userLevel.Text = string.Create(CultureInfo.InvariantCulture, $"Lv.{info.Level}");
        comment.Text = string.IsNullOrEmpty(info.Comment) ? ScreenLooks.Localize("UI_AccountInfo_Message_Default") : info.Comment;
        clanName.Text = string.IsNullOrEmpty(info.ClanName) ? "-" : info.ClanName;
        friendCount.Text = info.FriendCount.ToString(CultureInfo.InvariantCulture);
        characterCount.Text = info.CharacterCount.ToString(CultureInfo.InvariantCulture);
        code = info.FriendCode ?? "";
        friendCode.Text = code == "" ? "-" : code;
        copyButton.SceneObject.SetActive(code != "");
    }

    private void OnClickCopy()
    {
        if (code == "" || Machine.CopyText is not { } copy)
            return;
        copy(code);
        TaskManager.Instance.GetTask<ToastTask>()?.ShowToast("Friends_FriendCodeCopied");
    }

    public override void Sample()
    {
        SampleAccount.Fill();
        SetData(new FriendGetFriendDetailedInfoResponse
        {
            Nickname = GameSetting.Language == Language.Jp ? "海辺の先生" : "바닷가 선생",
            Level = 42,
            FriendCount = 12,
            CharacterCount = 31,
            FriendCode = "BELL7TIDE",
            RepresentCharacterUniqueId = 10001,
            ClanName = GameSetting.Language == Language.Jp ? "灯台クラブ" : "등대 동아리",
            Comment = GameSetting.Language == Language.Jp ? "毎晩、港で紅茶を飲んでいます。" : "저녁마다 항구에서 홍차를 마셔요.",
        });
    }
}
