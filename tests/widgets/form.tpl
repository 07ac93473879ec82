<div class="cover column" style="background-color: #fff9ec; padding: 60px">
    <input id="name" placeholder="校长的名字" maxLength="6" style="font-size: 44px; color: #5c3a21" w-class="field" />
    <input id="secret" type="password" style="font-size: 44px; color: #5c3a21" w-class="field" />
    <textarea id="about" style="font-size: 36px; color: #5c3a21" w-class="field area"></textarea>
    <div w-class="list"><zu_gui-ui-rubber>{ "contentProps": {{it.rows}}, "topProps": { "text": "松手刷新" } }</zu_gui-ui-rubber></div>
    <zu_gui-ui-innerhtml>{{it.text}}</zu_gui-ui-innerhtml>
</div>
