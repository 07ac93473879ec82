{{let img = _cfg.imgs[it]}}
{{let isDrawn = Boolean(img) && img.groupI !== undefined}}
{{let box = isDrawn && img.boxClazz}}
{{let isSlice = isDrawn && !box && img.borderSlice}}
{{let isPlain = isDrawn && !box && !isSlice}}
{{let none = img && !isDrawn ? undefined : ''}}
<div
    class="{{img ? box || img.clazz : _cfg.keyFramesMap[it] ? it : ''}}"
    style="
        background-image: {{isPlain ? it1.path : none}};
        image-clip: {{isPlain ? it1.clip : undefined}};
        border-image-source: {{isSlice ? it1.path : none}};
        border-image-clip: {{isSlice ? it1.clip : undefined}};
    "
>
    {{if box}}
    <div class="{{img.clazz}}" style="background-image: {{it1.path}}; image-clip: {{it1.clip}}; pointer-events: none"></div>
    {{elseif !img && _cfg.keyFramesMap[it]}}
    <div style="position: absolute; width: 100%; height: 100%; animation: {{it1}}; pointer-events: none"></div>
    {{end}}
</div>
