/*
 * Small displays that turn battle numbers into text or pictures when they are told to; none of
 * them looks for changes by itself. The counters switch their own object on when they show a
 * number, so a hidden one comes back with the next call.
 */
using System.Globalization;

namespace Zorv.Screens;

/// <summary>Enemies or waves that are left.</summary>
public sealed class UIBattleWaveCountDisplay : Behaviour
{
    [Bind] public Label countLabel = null!;

    public void ShowCount(int count) => Show(count.ToString(CultureInfo.InvariantCulture));

    /// <summary>
    /// The second of five waves reads "2/5".
    /// </summary>
    public void ShowWave(int current, int total) => Show(string.Create(CultureInfo.InvariantCulture, $"{current}/{total}"));

    private void Show(string text)
    {
        SceneObject.SetActive(true);
        countLabel.Text = text;
    }

    public void Hide() => SceneObject.SetActive(false);
}

/// <summary>Gifts that were found, and those that the time still allows.</summary>
public sealed class UIBattleFindGiftDisplay : Behaviour
{
    [Bind] public Label countLabel = null!;

    /// <summary>
    /// Hidden from the opening of the battle until a hunt reports its first count.
    /// </summary>
    public void InitializeOnUIBattleOpen() => SceneObject.SetActive(false);

    public void InitializeStartFindGift(string uniqueName) => Show(0);

    public void OnStartProcess(GroundCommandFindGift.FindGiftProcess process, int clearCount) => Show(clearCount);

    public void OnEndFindGift(int clearCount) => Show(clearCount);

    private void Show(int count)
    {
        SceneObject.SetActive(true);
        countLabel.Text = count.ToString(CultureInfo.InvariantCulture);
    }
}

/// <summary>Leaders who flee: who is left of them.</summary>
public sealed class UIBattleChaserChampionsDisplay : Behaviour
{
    [Bind] public Picture[] thumbnails = [];

    public void RefreshThumbnails()
    {
        // Without a battle the list is empty and the loop hides the whole row. Champions beyond
        // the number of pictures are left out.
        var champions = TaskManager.Instance.GetTask<ZorvBattleTask>()?.Battle?.EnemyGroup.ActiveCharacters.Where(static enemy => enemy.TacticEntityType is TacticEntityType.Champion).ToList() ?? [];
        for (var i = 0; i < thumbnails.Length; i++)
        {
            thumbnails[i].SceneObject.SetActive(i < champions.Count);
            if (i < champions.Count)
                UIService.SetCharacterParcelTexture(thumbnails[i], DataManager.Need<CharacterData>().GetCharacterData(champions[i].CharacterId).TextureDir, true);
        }
    }
}

/// <summary>What each member of a raid did to its boss.</summary>
public sealed class UIDamageMeter : Behaviour
{
    [Bind] public Label damageLabel = null!;

    /// <summary>
    /// Shows the sum for the raid's members, with separators: 1234567 reads "1,234,567".
    /// </summary>
    public void RefreshDamageMeter(DamageUpdatedEventArgs damage) =>
        damageLabel.Text = damage.RaidMembers.TotalDamage.ToString("N0", CultureInfo.InvariantCulture);
}
