/*
 * Presents a character's weapon, or a preview of it while she has none, and lets the player unlock
 * it. SetData stores the character's id, picks one of three mounting states and fills the panels;
 * the toggle calls it again to switch the preview between beginning and highest values. The mount
 * button sends a request, and its successful answer starts the unlocking effect, which may end in
 * a line of dialogue. OnOpened undoes what that effect changed in the display.
 */
using System.Collections;

namespace Zorv.Screens;

/// <summary>A student's own weapon: what it is, what its stars bring, and how she gets it.</summary>
public sealed class UIPopup_WeaponInfo : UIBase
{
    [Bind] public UICharacterWeaponInfo weaponInfo = null!;
    [Bind] public IntTabController tabController = null!;
    [Bind(Optional = true)] public ZorvToggle? statToggle;
    [Bind] public SceneObject info = null!, profile = null!, weaponDisplay = null!;
    [Bind] public UICharacterWeaponInfo effectDisplay = null!;
    [Bind] public UICharacterInfo characterInfo = null!;
    [Bind(Optional = true)] public List<SceneObject> NoMountDisplay = [], MountDisplay = [], cannotMountedDisplay = [];
    [Bind(Optional = true)] public ZorvButton? mountBtn, closeEffectBtn;
    [Bind(Optional = true)] public List<UIWeaponReinforcementOption> reinforcementOptions = [];
    [Bind(Optional = true)] public ChatDialog? chatDialog;

    private long characterServerId;
    /// <summary>
    /// Has a bearing just on the preview; SetData hides the toggle once the character has a weapon.
    /// </summary>
    private bool isShowMaxStatInfo = true;

    private static ZorvAccount Account => ZorvAccount.Instance;

    protected override void OnCreate()
    {
        base.OnCreate();
        if (mountBtn != null)
            mountBtn.onClick.Add(OnCliCkMount);
        if (closeEffectBtn != null)
            closeEffectBtn.onClick.Add(() => UIManager.Instance.Close(this));
        tabController.OnChanged += (on, key) =>
        {
            if (!on)
                return;
            info.SetActive(key == 0);
            profile.SetActive(key == 1);
        };
        if (statToggle != null)
            statToggle.OnChanged += (_, on) =>
            {
                isShowMaxStatInfo = on;
                // An id of 0 means that SetData hasn't run, so there is nothing to fill again yet.
                if (characterServerId != 0)
                    SetData(characterServerId);
            };
        this.Hear<CharacterUnlockWeaponResponseMessage>(answer =>
        {
            if (answer.Error == WebAPIErrorCode.None)
                StartRoutine(CoPresent());
        });
    }

    public override void OnOpened(bool isBack)
    {
        // The unlocking effect leaves its own display on and the normal one off, so both are put
        // back before the popup is seen again.
        effectDisplay.SceneObject.SetActive(false);
        weaponDisplay.SetActive(true);
        base.OnOpened(isBack);
        tabController.SetTab(0);
        if (statToggle != null)
            statToggle.Value = true;
    }

    public void SetData(long characterServerId)
    {
        this.characterServerId = characterServerId;
        // The id is stored before this check, so it is kept even when the character isn't found
        // and the widgets stay as they were.
        if (Account.CharacterInventory.Find(characterServerId) is not CharacterObject character)
            return;
        var weapon = Account.WeaponListInfo.Find(characterServerId);
        // An existing weapon counts as mountable whatever the grade. The three lists below
        // therefore exclude each other: ready to unlock, already unlocked, or grade too low.
        var canMount = character.IsMaxGrade || weapon != null;
        Show(NoMountDisplay, canMount && weapon == null);
        Show(MountDisplay, canMount && weapon != null);
        Show(cannotMountedDisplay, !canMount);
        Utility.SetActive(statToggle, weapon == null);
        var shown = weapon ?? Preview(character);
        weaponInfo.SetData(shown);
        // Grade 1 brings no option, so the first entry describes star 2, the second star 3, and so
        // on.
        for (var i = 0; i < reinforcementOptions.Count; i++)
            reinforcementOptions[i].SetData(shown, i + 2, weapon == null && isShowMaxStatInfo);

        static void Show(List<SceneObject> nodes, bool isShown) => nodes.ForEach(node => node.SetActive(isShown));
    }

    /// <summary>As it begins, or as far as it can be brought.</summary>
    private WeaponObject Preview(CharacterObject character)
    {
        // This record is built for display and isn't added to the account. When the toggle is off
        // or the table has no row, star grade and level keep the record's own defaults.
        var record = new WeaponDB { UniqueId = character.UniqueId, BoundCharacterServerId = character.ServerId };
        if (isShowMaxStatInfo && DataManager.Need<WeaponData>().TryGetWeaponExcel(character.UniqueId, out var row))
        {
            // The star grade is the number of unlocked entries, but at least 1. With true, true,
            // true, false it is 3, and the level then comes from index 2, or from the last index
            // if the level table is shorter.
            record.StarGrade = Math.Max(1, Enumerable.Range(0, row.UnlockLength).Count(row.Unlock));
            record.Level = row.MaxLevelLength == 0 ? 1 : row.MaxLevel(Math.Min(record.StarGrade, row.MaxLevelLength) - 1);
        }
        return new WeaponObject(record);
    }

    public void OnCliCkMount()
    {
        // The pattern also fails for a character that isn't found, who gets the same message as
        // one below the highest grade.
        if (Account.CharacterInventory.Find(characterServerId) is not { IsMaxGrade: true })
        {
            UIManager.Instance.OpenMessagePopup("UI_Popup_Can_Be_Equipped_After_FiveStars");
            return;
        }
        NetworkTaskManager.Send(new CharacterUnlockWeaponNetworkTask { TargetCharacterId = characterServerId });
    }

    /// <summary>
    /// Runs after the server has confirmed the unlock, when the weapon is expected in the account's
    /// list.
    /// </summary>
    private IEnumerator CoPresent()
    {
        weaponDisplay.SetActive(false);
        using (InputProtecter.Hold(InputLayer.Animation))
        {
            // Done before the panels below are filled, since they read the same character.
            Account.CharacterInventory.Find(characterServerId)?.RefreshBattleSetting();
            effectDisplay.SceneObject.SetActive(true);
            effectDisplay.SetData(Account.WeaponListInfo.Find(characterServerId));
            characterInfo.SetData(characterServerId);
            // The wait depends on a clip; without one the display appears and the routine goes
            // straight on.
            if (effectDisplay.GetComponent<ClipPlayer>() is { Clip: AnimationClip clip } player)
                yield return Utility.Play(player, clip.Name, false, null);
            if (UIManager.Instance.Get<UICharacterDetail>() is { SceneObject.ActiveSelf: true } detail)
                detail.SetData();
        }
        // The input hold has ended by now, so the player can tap through the dialogue. Without a
        // dialogue widget or a character the routine stops here.
        if (chatDialog == null || Account.CharacterInventory.Find(characterServerId) is not CharacterObject character)
            yield break;
        chatDialog.SceneObject.SetActive(true);
        chatDialog.Init(DialogCategory.WeaponGet, character.UniqueId, DialogCondition.Idle, null);
        chatDialog.StartDialog();
    }

    public override void Sample() => SetData(SampleAccount.Fill().CharacterInventory.All.First().ServerId);
}
