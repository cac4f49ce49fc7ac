/*
 * Shows what another player reveals of herself, in a popup with tabs. SetData hands one response
 * to each entry of tabs and then selects Profile, so a later change of tab only switches scene
 * objects on and off and needs no new data. The numeric value of UIUserInfoTab is the index into
 * tabs, which ties the enum to the order of that array. Each tab reads what it needs from the
 * response and puts an empty text, a dash or a default message where a value is missing.
 */
using System.Globalization;

namespace Zorv.Screens;

public enum UIUserInfoTab
{
    /// <summary>
    /// The values count from 0 and serve as array indexes: Record is 1 and opens tabs[1]. Moving a
    /// member means moving its tab in the bound array as well.
    /// </summary>
    Profile,
    Record,
    Support,
}

public sealed class UIUserInfoTabController : TabController<UIUserInfoTab>;

/// <summary>Somebody else, as far as she shows herself.</summary>
public sealed class UIPopup_UserInfo : UIBase
{
    [Bind] public UIUserInfoTabController tabController = null!;

    /// <summary>In the order of their tabs.</summary>
    [Bind] public UIUserInfoTab_Base[] tabs = [];

    protected override void OnCreate()
    {
        base.OnCreate();
        // Runs for a tab that goes off as well as for one that comes on, with the flag passed
        // straight to SetActive. Without this handler SetTab would change no scene object here.
        tabController.OnChanged += (on, key) => tabs[(int)key].SceneObject.SetActive(on);
    }

    public void SetData(FriendGetFriendDetailedInfoResponse response)
    {
        // Hidden tabs are filled too, since nothing fills them when they are chosen later.
        foreach (var tab in tabs)
            tab.SetData(response);
        tabController.SetTab(UIUserInfoTab.Profile);
    }

    public override void Sample() => Show(UIUserInfoTab.Profile);

    public void Show(UIUserInfoTab tab)
    {
        SampleAccount.Fill();
        var isJp = GameSetting.Language == Language.Jp;
        // Three echelon types times two ids give six lent students, so each of the three groups
        // receives 10001 and 10003, numbered 1 and 2 by i + 1.
        SetData(new FriendGetFriendDetailedInfoResponse
        {
            Nickname = isJp ? "海辺の先生" : "바닷가 선생",
            Level = 42,
            FriendCount = 12,
            CharacterCount = 31,
            FriendCode = "BELL7TIDE",
            RepresentCharacterUniqueId = 10001,
            ClanName = isJp ? "灯台クラブ" : "등대 동아리",
            Comment = isJp ? "毎晩、港で紅茶を飲んでいます。" : "저녁마다 항구에서 홍차를 마셔요.",
            LastNormalCampaignClearStageId = 1012103,
            RaidRanking = 312,
            RaidTier = 3,
            AssistCharacterDBs = [.. new[] { EchelonType.Raid, EchelonType.TimeAttack, EchelonType.EventContent }
                .SelectMany(static type => new long[] { 10001, 10003 }.Select((id, i) =>
                    CharacterDBFactory.CreateAssist(i + 1, id, 3, 42, 0, 8, 0, 4, 4, 4, 4, 4, false, false, 900, "", AssistRelation.Friend,
                        null, null, [], type, i + 1)))],
        });
        // Must follow SetData, which has just selected Profile and would otherwise override the
        // tab asked for.
        tabController.SetTab(tab);
    }
}

public abstract class UIUserInfoTab_Base : Behaviour
{
    public abstract void SetData(FriendGetFriendDetailedInfoResponse response);
}

/// <summary>What others write is no markup.</summary>
public sealed class UIUserInfoTab_Profile : UIUserInfoTab_Base
{
    [Bind] public Picture representativeThumbnail = null!;
    [Bind] public Label userName = null!, friendCode = null!, levelExp = null!, clanName = null!, friendCount = null!, comment = null!;
    [Bind(Optional = true)] public SceneObject? maxLevel;

    public override void SetData(FriendGetFriendDetailedInfoResponse response)
    {
        // Switched off before the texts go in, so that tags typed by a player appear as plain
        // letters.
        foreach (var label in new[] { userName, comment, clanName, friendCode })
            label.HasMarkup = false;
        // A missing table or an unknown character gives an empty path, and the picture call still
        // runs with it.
        var texture = DataManager.Get<CharacterData>() is CharacterData characters
            && characters.TryGetCharacterData(response.RepresentCharacterUniqueId, out var row) ? row.CollectionTexturePath : "";
        UIService.SetCharacterParcelTexture(representativeThumbnail, texture, false);
        userName.Text = response.Nickname ?? "";
        levelExp.Text = response.Level.ToString(CultureInfo.InvariantCulture);
        Utility.SetActive(maxLevel, response.Level >= ConstData.CommonData.AccountMaxLevel);
        clanName.Text = string.IsNullOrEmpty(response.ClanName) ? "-" : response.ClanName;
        friendCount.Text = string.Create(CultureInfo.InvariantCulture, $"{response.FriendCount}/{ConstData.CommonData.MaxFriendsCount}");
        // A comment of blanks alone counts as empty here, whereas the clan name above gets its
        // dash only for null or "".
        comment.Text = string.IsNullOrWhiteSpace(response.Comment) ? ScreenLooks.Localize("UI_AccountInfo_Message_Default")
            : response.Comment;
        friendCode.Text = response.FriendCode ?? "";
    }
}

public sealed class UIUserInfoTab_Record : UIUserInfoTab_Base
{
    [Bind] public Label normalStageRecord = null!, hardStageRecord = null!, studentCount = null!;
    [Bind] public Picture raidRankingIcon = null!, arenaRankingIcon = null!;
    [Bind] public Label raidRankingLabel = null!, arenaRankingLabel = null!;

    public override void SetData(FriendGetFriendDetailedInfoResponse response)
    {
        normalStageRecord.Text = Stage(response.LastNormalCampaignClearStageId);
        hardStageRecord.Text = Stage(response.LastHardCampaignClearStageId);
        RankLooks.ShowRaid(raidRankingIcon, raidRankingLabel, response.RaidRanking, response.RaidTier);
        RankLooks.ShowArena(arenaRankingIcon, arenaRankingLabel, response.ArenaRanking);
        studentCount.Text = response.CharacterCount.ToString(CultureInfo.InvariantCulture);

        // The dash stands for a null id, a missing table and an unknown stage alike.
        static string Stage(long? id) =>
            id is long known && DataManager.Get<CampaignData>()?.GetStageInfo(known) is CampaignStageInfo stage ? stage.GetStageNumber()
            : "-";
    }
}
