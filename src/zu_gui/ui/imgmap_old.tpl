{{let img = _cfg.imgs[it]}}
{{let isDrawn = Boolean(img) && !img.widget && img.groupI !== undefined}}
{{let box = isDrawn && img.boxClazz}}
{{let none = img && !isDrawn ? undefined : ''}}
<div
    class="{{img ? box || (img.widget ? '' : img.clazz) : _cfg.keyFramesMap[it] ? it : ''}}"
    style="
        background-image: {{isDrawn && !box && !img.borderSlice ? it1 : none}};
        border-image-source: {{isDrawn && !box && img.borderSlice ? it1 : none}};
    "
>
    {{if img && img.widget}}
    <widget w-tag="{{img.widget}}">{{img.name}}</widget>
    {{elseif box}}
    <div class="{{img.clazz}}" style="background-image: {{it1}}"></div>
    {{elseif !img && _cfg.keyFramesMap[it]}}
    <div style="position: absolute; width: 100%; height: 100%; animation: {{it1}}"></div>
    {{end}}
</div>
