<div w-class="lesson" style="left: {{it.left + 31}}px; top: {{it.top + 260}}px">
    <div w-class="plate">
        <img src="books" w-class="icon" />
        <span w-class="text">{{it.subject}}</span>
    </div>
</div>
