/*
 * Shows one raid boss at one difficulty, and tells the raid screens when a room has run out.
 * SetData is the way in: it keeps the room, the raid type and the stage id in fields, starts the
 * clock, then fills name, lock, health, ground, rewards and skills from the stage's data. The lock
 * and health steps read those fields, so they must be set first. From then on Update drives the
 * clock, while the static AnnounceEnd turns the end of a room into a message for one raid or the
 * other.
 */
using System.Numerics;

namespace Zorv.Screens;

/// <summary>The time of the seasonal raid's room is over.</summary>
public sealed class UIRaidRoomEnd : BaseMessage;

/// <summary>The time of the eliminate raid's room is over.</summary>
public sealed class UIEliminateRaidRoomEnd : BaseMessage;

/// <summary>One boss at one difficulty, wherever he is shown: his name, whether he can be fought, and how a fight with him stands.</summary>
public sealed class UIRaidBossInfo : Behaviour
{
    [Bind] public new Label Name = null!;
    [Bind] public Label NickName = null!, HPLabel = null!, Time = null!, DifficultyLabel = null!, RecommendLevel = null!;
    [Bind] public Picture BossPortrait = null!, BossBG = null!;
    [Bind] public Slider HPGauge = null!;
    [Bind] public SceneObject Dim = null!, Lock = null!;
    [Bind] public Label LockLabel = null!, ArmorTypeLabel = null!, BulletTypeLabel = null!;
    [Bind] public Sprite TopographyIcon = null!, ArmorTypeBG = null!, BulletTypeBG = null!;
    [Bind] public UISmallParcelCard[] Rewards = [];
    [Bind(Optional = true)] public Label? BossBGInfo;
    [Bind(Optional = true)] public ZorvButton? BossBGInfoButton;
    [Bind(Optional = true)] public UIBossSkillViewer? SkillViewer;

    private readonly RaidRoomClock clock = new();
    /// <summary>
    /// Null when this boss has no open room; his health then counts as full, and a room that is
    /// open elsewhere blocks him.
    /// </summary>
    private RaidDB? raidDB;
    private long stageId;
    private ContentType raidContentType;

    protected override void OnCreate() => BossBGInfoButton?.onClick.Add(OnClickBossBGInfo);

    public void SetData(ContentType contentType, long stageId, RaidDB? db, bool showHpInfo)
    {
        raidDB = db;
        raidContentType = contentType;
        this.stageId = stageId;
        // Comes before the stage is looked up, so the clock is set even for an unknown id, while
        // the rest of the panel keeps its former look.
        clock.Show(Time, Time.SceneObject, db, contentType);
        if (!DataManager.Need<RaidData>().TryGetStage(contentType, stageId, out var stage))
            return;
        ShowBoss(stage);
        ShowLock(stage, ZorvAccount.Instance.PlayingRaidObject.RaidLobbyInfo);
        ShowHealth(showHpInfo);
        ShowGround(stage);
        var rewards = ParcelService.Summarize(stage.DisplayReward, true) ?? [];
        // The number of cards is fixed: with four cards and two rewards the last two are hidden,
        // and rewards beyond the last card aren't shown.
        for (var i = 0; i < Rewards.Length; i++)
        {
            Rewards[i].SceneObject.SetActive(i < rewards.Count);
            if (i < rewards.Count)
                Rewards[i].Init(rewards[i], RewardTag.Default);
        }
        SkillViewer?.SetData(stage.RaidCharacterId);
    }

    private void ShowBoss(RaidStageInfo stage)
    {
        Name.Text = RaidData.GetBossName(stage.RaidBossGroup);
        NickName.Text = RaidData.GetBossNickName(stage.RaidBossGroup);
        BossBGInfo?.Text = DataManager.Need<LocalizeData>().GetText(stage.BossBGInfoKey);
        UIService.SetRaidBossPortraitTexture(BossPortrait, stage.PortraitPath);
        UIService.SetRaidBossBGTexture(BossBG, stage.BGPath);
        UIService.SetRaidBossDifficultyLabel(DifficultyLabel, stage.Difficulty);
    }

    private void ShowLock(RaidStageInfo stage, RaidLobbyInfoDB? lobby)
    {
        // Without a lobby or its table, Normal is the highest that can be played. The highest
        // difficulty itself is still open; the lock begins above it.
        var isLocked = (lobby?.PlayableHighestDifficulty?.GetValueOrDefault(stage.RaidBossGroup) ?? Difficulty.Normal) < stage.Difficulty;
        // Nobody can start here while a room is open and this panel wasn't given one. Such a boss
        // is dimmed but gets no lock mark, unless his difficulty is locked as well.
        var isBlocked = raidDB == null && lobby?.PlayingRaidDB != null;
        ShowLock(isLocked);
        Dim.SetActive(isLocked || isBlocked);
        // Here the text is set whether or not the boss is locked; in the other raid it is left
        // alone when nothing stands in the way.
        if (raidContentType == ContentType.EliminateRaid)
            LockLabel.Text =
                ScreenLooks.Localize(stage.IsOpen ? "UI_EliminateRaid_DifficultyList_AlreadyPlayBoss" : "UI_Raid_Dim_Lock_NotReady");
        else if (isLocked || isBlocked)
            LockLabel.Text = ScreenLooks.Localize(!isLocked ? "UI_Raid_Dim_Playing"
                : isBlocked ? "UI_Raid_Dim_Lock_Playing" : "UI_Raid_Dim_Lock");
    }

    /// <summary>The mark stays where it is: only its height goes.</summary>
    public void ShowLock(bool isLocked)
    {
        var scale = Lock.Transform.LocalScale;
        Lock.Transform.LocalScale = new Vector3(scale.X, isLocked ? 1 : 0, scale.Z);
    }

    private void ShowHealth(bool isShown)
    {
        HPGauge.SceneObject.SetActive(isShown);
        HPLabel.SceneObject.SetActive(isShown);
        if (!isShown)
            return;
        var whole = DataManager.Need<RaidData>().GetRaidStageMaxHitPoint(raidContentType, stageId);
        // A last blow may take the session's health below zero, which is shown as 0. With 250 left
        // of 1,000 the gauge stands at 0.25 and the label reads "250 / 1,000".
        var left = raidDB == null ? whole : Math.Max(0, raidDB.SessionHitPoint);
        // Dividing the two whole numbers as they are would give 0 for anything less than full
        // health; a stage without hit points gets an empty gauge instead of a division by zero.
        HPGauge.Value = whole > 0 ? (float)((double)left / whole) : 0;
        HPLabel.Text = $"{left:#,0} / {whole:#,0}";
    }

    private void ShowGround(RaidStageInfo stage)
    {
        // With an unknown ground the icon and the level stay as they were, but the armor and
        // bullet types below are still set, since they come from the boss.
        if (DataManager.Need<GroundData>().TryGetValue(stage.GroundId, out var ground))
        {
            UIService.SetUISprite(TopographyIcon, UIService.GetStageTopographyIconSpriteName(ground.StageTopography) ?? "");
            RecommendLevel.Text = RaidTexts.Level(ground.LevelBoss);
        }
        var boss = DataManager.Need<CharacterData>().GetCharacterData(stage.RaidCharacterId);
        ArmorTypeBG.Color = UIService.GetArmorTypeBGColor(boss.ArmorType);
        ArmorTypeLabel.Text = UIService.GetArmorTypeName(boss.ArmorType);
        BulletTypeBG.Color = UIService.GetSkillBGColor(boss.BulletType);
        BulletTypeLabel.Text = UIService.GetBulletTypeName(boss.BulletType);
    }

    protected override void Update() => clock.Update();

    /// <summary>Several rows and popups may show the same room.</summary>
    public static void AnnounceEnd(RaidDB room, ContentType contentType)
    {
        var account = ZorvAccount.Instance;
        // The raid's own account object decides whether this end is news, so that panels showing
        // the same room don't each send the message. The cast gives both branches a common type.
        if (!(contentType == ContentType.EliminateRaid ? (RaidObjectBase)account.EliminateRaidObject : account.RaidObject).IsNewsOfEnd(room))
            return;
        if (contentType == ContentType.EliminateRaid)
        {
            // Set before the message goes out, so that whoever hears it can already read which
            // boss the room belonged to.
            account.EliminateRaidObject.ResultBossGroupName = room.BossGroup ?? "";
            MessagingSystem.Instance.TriggerMessage(new UIEliminateRaidRoomEnd());
        }
        else
            MessagingSystem.Instance.TriggerMessage(new UIRaidRoomEnd());
    }

    public void OnClickBossBGInfo()
    {
        if (DataManager.Need<RaidData>().TryGetStage(raidContentType, stageId, out var stage))
            UIManager.Instance.OpenAsync<UIPopup_RaidStory>(popup => popup.Initialize(stage));
    }
}
