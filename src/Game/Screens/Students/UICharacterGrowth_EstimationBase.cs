namespace Zorv.Screens;

/// <summary>A panel that shows what growing would bring before it is paid.</summary>
public abstract class UICharacterGrowth_EstimationBase : Behaviour
{
    [Bind] public UICharacterInfo characterInfo = null!, virtualCharacterInfo = null!;
    [Bind(Optional = true)] public Label? NotEnoughLabel, CostText;
    [Bind(Optional = true)] public ZorvButton? UpGradeButton;
    [Bind(Optional = true)] public SceneObject? UpGradeButtonDisable, UpGradeEffect;

    protected static ZorvAccount Account => ZorvAccount.Instance;

    protected static long Gold => Account.GetCurrentCurrency(CurrencyTypes.Gold);

    public CharacterObject? CurCharacter { get; protected set; }

    /// <summary>A copy: the estimate must not reach the student herself.</summary>
    protected CharacterObject? virtualCharacterObj { get; private set; }

    /// <summary>While its presentation can be seen.</summary>
    public bool IsEffectActive => UpGradeEffect is { ActiveInHierarchy: true };

    public abstract void SetData(AssetObjectBase? asset);

    protected void Begin(CharacterObject character)
    {
        CurCharacter = character;
        virtualCharacterObj = new CharacterObject(character.DB.Clone());
        characterInfo.SetGrowthData(character);
    }

    /// <summary>For requests whose button doesn't look at the purse.</summary>
    public static bool IsCanRequestPacket(long cost)
    {
        if (Gold >= cost)
            return true;
        UIManager.Instance.OpenMessagePopup("POPUP_TEXT_NOT_ENOUGH_CURRENCY");
        return false;
    }

    protected void ShowButton(bool canGrow)
    {
        Utility.SetActive(UpGradeButton, canGrow);
        Utility.SetActive(UpGradeButtonDisable, !canGrow);
    }

    protected void ShowShortage(string message)
    {
        Utility.SetActive(NotEnoughLabel, message != "");
        Utility.SetText(NotEnoughLabel, message);
    }

    /// <summary>Shows the effect until its clip has ended, however long the screen is hidden meanwhile.</summary>
    protected System.Collections.IEnumerator CoPlayEffect()
    {
        Utility.SetActive(UpGradeEffect, true);
        if (UpGradeEffect != null && UpGradeEffect.GetComponent<ClipPlayer>() is { Clip: AnimationClip clip } player)
            yield return Utility.Play(player, clip.Name, false, null);
    }

    protected static UICharacterDetail? OpenDetail =>
        UIManager.Instance.Get<UICharacterDetail>() is { SceneObject.ActiveSelf: true } detail ? detail : null;

    protected static void RefreshDetail() => OpenDetail?.SetData();
}
