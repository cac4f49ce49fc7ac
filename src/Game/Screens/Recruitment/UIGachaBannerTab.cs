using System.Collections;

namespace Zorv.Screens;

/// <summary>One recruitment among the tabs: its picture comes from the operator, else from the game's own files.</summary>
public sealed class UIGachaBannerTab : Behaviour
{
    private const string Fallback = "uis/00_images/banner/gacha_banner_dummy_";

    [Bind] public Picture bannerTexture = null!;
    [Bind] public ZorvButton button = null!;
    [Bind] public SceneObject selected = null!;
    [Bind] public SceneObject freeMark = null!;

    private Action<ShopRecruitExcel>? onClick;
    private Texture? downloaded;
    private int asked;

    public ShopRecruitExcel Excel { get; private set; }

    private static string Language => $"{GameSetting.Language}";

    protected override void OnCreate() => button.onClick.Add(OnClickBanner);

    /// <summary>The tab can be tapped at once, whatever becomes of its picture.</summary>
    public void SetData(ShopRecruitExcel row, Action<ShopRecruitExcel> select)
    {
        onClick = select;
        if (Excel.Id == row.Id)
            return;
        Excel = row;
        bannerTexture.Texture = null;
        GameMain.Instance.StartRoutine(co_LoadBannerImage(row, ++asked));
    }

    public void SetActiveTab(bool active)
    {
        selected.SetActive(active);
        freeMark.SetActive(HasFreeDraw(Excel.Id));
    }

    /// <summary>One that the player has not used yet.</summary>
    public static bool HasFreeDraw(long banner)
    {
        var now = ServerClock.Now;
        return DataManager.Need<ShopData>().GetFreeRecruitDatas().Any(free => free.IsActive(now)
            && GachaService.CalcFreeRecruitRemainCount(free.Id, now) > 0
            && free.TargetShopRecruitGoodsIds.Any(target => target.Item1 == banner));
    }

    public void OnClickBanner() => onClick?.Invoke(Excel);

    protected override void OnDestroy() => Destroy(downloaded);

    private IEnumerator co_LoadBannerImage(ShopRecruitExcel row, int request)
    {
        // One that is made for the tabs goes before the lobby's, which is higher.
        var banner = (ManagementDataRepository.Instance.Data?.Banners ?? [])
            .Where(entry => entry.LinkedLobbyBannerId == row.LinkedRobbyBannerId
            && (entry.BannerType == EventContentType.Gacha || entry.BannerDisplayType == BannerDisplayType.Gacha))
            .MaxBy(static entry => entry.BannerDisplayType);
        Texture? picture = null;
        foreach (var file in banner?.FileNames ?? [])
            yield return WebPicture.CoLoad(banner!.Url + file, texture =>
            {
                Destroy(picture);
                picture = texture;
            });
        // Another row has taken this tab meanwhile.
        if (this == null || request != asked)
        {
            Destroy(picture);
            yield break;
        }
        Destroy(downloaded);
        downloaded = picture;
        if (picture != null)
            bannerTexture.Texture = picture;
        else
            UIService.SetUITexture(bannerTexture,
                string.IsNullOrEmpty(row.GachaBannerPath) ? Fallback + Language : $"{row.GachaBannerPath}_{Language}", Fallback + Language);
    }
}
